import { $api } from '@/frame/http'
import { path } from '@/kit/requests/path'
import { toId } from '@/kit/values/ids'
import type { FormDefinition, MasterDefinition, MemberOf } from '@/frame/masters/definition'

/** What the masters of lift maintenance have in common; a member's own words go before it. */
export const liftMaster = (
  master: MemberOf<'client' | 'list' | 'changed' | 'places' | 'export'>,
): MasterDefinition => ({
  client: $api,
  list: (active) => path`${master.table}?active=${active}`,
  changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'popup' },
  places: placesUnder(master.table),
  export: { file: master.title },
  ...master,
  add: master.add && withNumbers(master.add),
  edit: master.edit && withNumbers(master.edit),
})

/** Records of lift maintenance hold the entity and the user as whole numbers. */
const withNumbers = (form: FormDefinition): FormDefinition => ({
  ...form,
  record: (values, given) =>
    form.record(values, { ...given, entity: toId(given.entity), user: toId(given.user) }),
})

/** The forms lie under the list: "/area_mstr/add". */
export const placesUnder = (list: string): MasterDefinition['places'] => ({
  landing: { path: `/${list}`, name: list },
  add: { path: `/${list}/add`, name: `${list}_add` },
  edit: { path: `/${list}/edit/:id`, name: `${list}_edit` },
})

/** The forms lie beside the list: "/pause_category_add". */
export const placesBeside = (
  list: string,
  add = `${list}_add`,
  edit = `${list}_edit`,
): MasterDefinition['places'] => ({
  landing: { path: `/${list}`, name: list },
  add: { path: `/${add}`, name: add },
  edit: { path: `/${edit}/:id`, name: edit },
})
