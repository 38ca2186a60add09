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
import { alike } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'

const CHANGED = { inactivate: 'Inactivated successfully!', activate: 'Activated successfully!' }
/** For lists that say in a popup, not in a toast, that a record has gone out of use or come back. */
export const toldInPopup = { ...CHANGED, in: 'popup' } as const

/** What the lists of the platform owner have in common; a member's own words go before it. */
export function platformMaster({
  add,
  ...master
}: MemberOf<'client' | 'list' | 'changed'>): MasterDefinition {
  const defined: MasterDefinition = {
    // Other pages show these lists and forms too; the platform's service answers them everywhere.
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
  // Where no name is looked up, a record whose answer was lost is found by all that was sent.
  const find = async (sent: Record<string, unknown>) =>
    listOf<StoredRecord>(await defined.client.get(defined.list(true, given()))).filter((record) =>
      alike(record, sent, ...Object.keys(sent)),
    )
  return { ...defined, add: add && { find: add.check ? undefined : find, ...add } }
}

/** Records of the platform belong to no entity. */
export const platformForm = <F extends Field>(definition: FormOf<F>) =>
  form<F>({ record: (values) => values as Record<string, unknown>, ...definition })

const trimmed = (text: unknown) => String(text ?? '').trim()

/**
 * No two records of a list bear one name, or whatever the field holds. The back end has no look-up for it, so the whole
 * list is asked, unless a record keeps what it had.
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
