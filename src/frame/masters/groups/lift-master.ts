import { $api } from '../../requests/http'
import { path } from '@/kit/requests/path'
import { toId } from '@/kit/values/ids'
import type { FormDefinition, MasterDefinition, MemberOf } from '../definition'
import { placesUnder } from './places'

/** Defines a master of lift maintenance. The properties in `master` override the shared ones. */
export const liftMaster = (
  master: MemberOf<'client' | 'list' | 'changed' | 'places' | 'export'>,
): MasterDefinition => ({
  client: $api,
  list: (active) => path`${master.table}?active=${active}`,
  changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'popup' },
  places: placesUnder(master.table),
  export: { file: master.title, whole: true },
  ...master,
  add: master.add && withNumbers(master.add),
  edit: master.edit && withNumbers(master.edit),
})

/** Converts the entity and the user to numbers, as records of lift maintenance need them. */
const withNumbers = (form: FormDefinition): FormDefinition => ({
  ...form,
  record: (values, given) =>
    form.record(values, { ...given, entity: toId(given.entity), user: toId(given.user) }),
})
