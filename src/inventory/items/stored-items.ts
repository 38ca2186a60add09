import { readApprovalRows } from '@/approvals/read-rows'
import { $api } from '@/frame/requests/http'
import { foundOrNone } from '@/kit/requests/rejections'
import { rowsOrNone } from '@/kit/requests/list-of'
import { isBlank, type Id } from '@/kit/values/ids'
import type { ListedItem } from './list/item-row'
import type { StoredItem } from './record/item'
import { universalFilter, type ItemFilter } from './universal-filter'

/** All states except "Reject". A new item may reuse the codes of a rejected one. */
export const NOT_REJECTED = ['Open', 'Approved', 'Hold', 'Reopen']
const STATES = [...NOT_REJECTED, 'Reject']
export const WAITING = ['Open', 'Reopen']
const DECIDED = STATES.filter((state) => !WAITING.includes(state))

/** Loads all matching active items, in any state of approval unless the filter names some. */
export function readStored(chosen: ItemFilter) {
  const question = { ...universalFilter({ approved_status: STATES, ...chosen }), is_off_set: 'false' }
  return rowsOrNone<ListedItem>(
    $api.post('items_mstr_by_universal_filters', question, { savesNothing: true }),
  )
}

/**
 * Whether an item was already sent for approval. An earlier attempt may have been saved although its response
 * was lost. Waiting items include their approvers, and decided items must have been sent. A new item may not
 * be listed yet, so its approval rows are checked.
 */
export async function hasApprovers(id: Id) {
  const among = (approved_status: readonly string[]) =>
    foundOrNone(readStored({ approved_status, item_names_id: [id] }))
  const [waiting] = await among(WAITING)
  if (waiting) return Boolean(waiting.authorization_status_arr?.length)
  return (await among(DECIDED)).length > 0 || (await foundOrNone(readRows(id))).length > 0
}

const readRows = (id: Id) => readApprovalRows('ItemMaster', Number(id))

/**
 * Returns an item that waits although it was never sent for approval, or undefined if it was sent. New items
 * may have no status and be in no list, so their approval rows are checked. Throws if that fails.
 */
export async function readUnsent(stored: StoredItem) {
  const [listed] = await readStored({ item_names_id: [stored.id] })
  if (listed?.approved_status === 'Open') return listed.authorization_status_arr?.length ? undefined : listed
  const item: StoredItem & Partial<ListedItem> = { ...stored, ...listed }
  const isSent = !isBlank(item.approved_status) || (await readRows(stored.id)).length > 0
  return isSent ? undefined : item
}
