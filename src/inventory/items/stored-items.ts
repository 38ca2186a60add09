import { $api } from '@/frame/requests/http'
import { foundOrNone } from '@/kit/requests/lost-answers'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { ListedItem } from './list/item-row'
import { universalFilter, type ItemFilter } from './universal-filter'

/** A rejected item is replaced by a new one, which may bear its codes. */
export const NOT_REJECTED = ['Open', 'Approved', 'Hold', 'Reopen']
const STATES = [...NOT_REJECTED, 'Reject']
export const WAITING = ['Open', 'Reopen']
const DECIDED = STATES.filter((state) => !WAITING.includes(state))

/** All items that match, in whatever state of approval unless the filter says so. */
export async function readStored(chosen: ItemFilter) {
  const question = { ...universalFilter({ approved_status: STATES, ...chosen }), is_off_set: 'false' }
  return listOf<ListedItem>(await $api.post('items_mstr_by_universal_filters', question))
}

/**
 * Whether an item has approvers already: a first try to send it to them can be stored although its answer was lost. Only
 * items that wait say who has been asked; a decided one was sent, and a new one is perhaps listed nowhere yet.
 */
export async function hasApprovers(id: Id) {
  const among = (approved_status: readonly string[]) =>
    foundOrNone(readStored({ approved_status, item_names_id: [id] }))
  const [waiting] = await among(WAITING)
  return waiting ? Boolean(waiting.authorization_status_arr?.length) : (await among(DECIDED)).length > 0
}

/** An item that waits although nobody has been asked to approve it; nothing for all others. */
export async function readUnsent(id: Id) {
  const [item] = await readStored({ approved_status: ['Open'], item_names_id: [id] })
  return item?.authorization_status_arr?.length ? undefined : item
}
