import { $api } from '@/frame/http'
import { foundOrNone } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import { universalFilter, type ItemFilter } from './universal-filter'

const STATES = ['Open', 'Approved', 'Hold', 'Reject', 'Reopen']

interface ListedItem {
  id: Id
  item_code: string | null
  name: string | null
  created_by: Id | null
  created_date: string | null
  /** How each of its approvers has decided. */
  authorization_status_arr?: unknown[] | null
}

/** Items in whatever state of approval. */
export async function readStored(chosen: ItemFilter) {
  const question = { ...universalFilter({ ...chosen, approved_status: STATES }), is_off_set: 'false' }
  return listOf<ListedItem>(await $api.post('items_mstr_by_universal_filters', question))
}

/** Whether an item has approvers already: a first try to send it to them can be stored although its answer was lost. */
export async function hasApprovers(id: Id) {
  const [item] = await foundOrNone(readStored({ item_names_id: [id] }))
  return Boolean(item?.authorization_status_arr?.length)
}
