import { pageClient } from '@/frame/requests/http'
import {
  form,
  type Field,
  type FormOf,
  type MasterDefinition,
  type MemberOf,
  type StoredRecord,
} from '@/frame/masters/definition'
import { given, type Given } from '@/frame/masters/given'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameValues } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'

const CHANGED = { inactivate: 'Inactivated successfully!', activate: 'Activated successfully!' }
/** The messages after activating or inactivating a record, for lists that show them in a popup. */
export const reportedInPopup = { ...CHANGED, in: 'popup' } as const

/** Defines a list of the platform owner. Its own settings override the defaults. */
export function platformMaster({
  add,
  ...master
}: MemberOf<'client' | 'list' | 'changed'>): MasterDefinition {
  const defined: MasterDefinition = {
    // Other pages show these lists and forms too, so their requests always go to the platform's service.
    client: pageClient('/Industry'),
    list: (active) => path`${master.table}?active=${active}`,
    changed: { ...CHANGED, in: 'toast' },
    words: {
      inactive: 'In Active',
      questions: {
        inactivate: { title: 'InActivate {name} ?', question: '', confirm: 'InActivate', cancel: 'cancel' },
        activate: { title: 'Activate {name} ?', question: '', confirm: 'Activate', cancel: 'cancel' },
      },
    },
    ...master,
  }
  // After a lost response, finds the record by all fields sent. Forms with a `check` use that instead.
  const find = async (sent: Record<string, unknown>) =>
    listOf<StoredRecord>(await defined.client.get(defined.list(true, given()))).filter((record) =>
      sameValues(record, sent, ...Object.keys(sent)),
    )
  return { ...defined, add: add && { find: add.check ? undefined : find, ...add } }
}

/** Defines a form for the platform owner's records, which belong to no entity. */
export const platformForm = <F extends Field>(definition: FormOf<F>) =>
  form<F>({ record: (values) => values as Record<string, unknown>, ...definition })

const trimmed = (text: unknown) => String(text ?? '').trim()

/**
 * Returns form settings that reject a record whose name, or other `field`, already exists in the list. The
 * server has no call for this check, so the whole list is loaded, unless the value is unchanged.
 */
export function unique<Key extends string = 'name'>(
  list: string,
  { field = 'name' as Key, exact = false }: { field?: Key; exact?: boolean } = {},
) {
  const asCompared = exact ? trimmed : comparable
  return {
    check: (values: Record<Key, string>, { loaded }: Given) =>
      asCompared(values[field]) && values[field] !== loaded[field] ? list : null,
    isNamesake: (record: StoredRecord, values: Record<Key, string>) =>
      asCompared(record[field]) === asCompared(values[field]),
  }
}
