import { readApprovalRows } from '@/approvals/read-rows'
import { $api } from '@/frame/requests/http'
import { foundOrNone } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { isBlank, type Id } from '@/kit/values/ids'
import type { ListedItem } from './list/item-row'
import type { StoredItem } from './record/item'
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
 * items that wait say who has been asked; a decided one was sent, and a new one is perhaps listed nowhere yet: then its
 * approval rows tell.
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
 * An item that waits although nobody has been asked to approve it; nothing for all others. A new one can be without a status
 * and in no list. So can one that waits for its approvers, and unless its approval rows can be read it counts as sent.
 */
export async function readUnsent(stored: StoredItem) {
  const [listed] = await readStored({ item_names_id: [stored.id] })
  if (listed?.approved_status === 'Open') return listed.authorization_status_arr?.length ? undefined : listed
  const item: StoredItem & Partial<ListedItem> = { ...stored, ...listed }
  const isSent = !isBlank(item.approved_status) || (await readRows(stored.id)).length > 0
  return isSent ? undefined : item
}
