import type { Call } from '../engine/call'
import { toMoment } from '../engine/dates'
import { Refusal } from '../engine/refusal'
import { unguarded } from '../engine/scope'
import type { Row, Table } from '../engine/table'
import { folded, same, toIds } from '../engine/values'
import { findTable } from '../tables'
import { stateOf } from '../tables/states'
import { hasToResubmit, decidesOn } from './approvals/decisions'
import { updateStatus } from './approvals/outcome'
import { needsApproval, storeRound } from './approvals/rounds'
import { addRow, changeRow, readFields } from './write'

const items = findTable('item')

/** Whether only the back end writes this field. */
const isOwn = (field: string) => /^approved_/.test(field)

/**
 * Returns the table without access checks for users who may complete the item: those who decide on it or have
 * to submit it again, and its creator if they may add items.
 */
export function forWriter({ records, user }: Call, item: Row, table: Table): Table {
  const isAuthor = same(item.created_by, user.id) && user.may('SCRN_ITEM', 'add_screen')
  const isOpen =
    isAuthor ||
    decidesOn(records, 'ItemMaster', item.id, user.id) ||
    hasToResubmit(records, 'ItemMaster', item.id, user.id)
  return isOpen ? unguarded(table) : table
}

/** Adds an item. If there are no approvers, the client has to send it as approved. */
export function addItem(call: Call, body: unknown): Row {
  const fields = readFields(items, body)
  const waits = needsApproval(call.records, 'ItemMaster')
  if (waits && stateOf(fields.approved_status) === 'approved')
    throw new Refusal(422, 'Only its approvers can approve this item.')
  // Items have no entity, because they belong to the whole tenant.
  return addRow(call, items, { ...fields, ...(waits && { approved_status: 'Open' }), entity: null })
}

export function changeItem(call: Call, stored: Row, body: unknown): Row {
  const fields = Object.fromEntries(
    Object.entries(readFields(items, body, stored)).filter(([field]) => !isOwn(field)),
  )
  const right = fields.active === false ? 'delete_screen' : 'edit_screen'
  const table = right === 'delete_screen' ? items : forWriter(call, stored, items)
  return changeRow(call, table, stored.id, fields, right)
}

/**
 * Saves the approval rows of a new item, which needs all approvals. A material starts as approved up to its
 * creator's own row, and on every level where the creator's approval is enough, whatever the request says.
 */
export function storeItemRound({ records, user, body }: Call, item: number, sent: Record<string, unknown>[]) {
  const isMaterial = 'item_mstrs_id' in body
  storeRound(records, 'ItemMaster', item, sent, ({ user_id }, levels, place) => {
    const approvers = levels.map(({ users_id }) => toIds(users_id))
    const own = approvers.findIndex((ids) => ids.includes(user.id))
    const here = approvers[place]!
    const isFirst = place < own || (place === own && here.indexOf(Number(user_id)) <= here.indexOf(user.id))
    const isAlone = folded(levels[place]!.condition_apply) === 'or' && here.includes(user.id)
    if (isMaterial && (isFirst || isAlone))
      return { approved_by: user.id, approved_on: toMoment(records.now), open_seq: true }
  })
  updateStatus(records, 'ItemMaster', item)
}
