import type { Call } from '../engine/call'
import { unguarded } from '../engine/scope'
import type { Row, Table } from '../engine/table'
import { folded, same, toIds } from '../engine/values'
import { findTable } from '../tables'
import { hasToResubmit, decidesOn } from './approvals/decisions'
import { admit, updateStatus } from './approvals/outcome'
import { openRound } from './approvals/rounds'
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

/** Returns the bar codes to save. Items are found by either, so a single code is used for both. */
function barCodes(fields: Record<string, unknown>, stored?: Row) {
  const { bar_code, vendor_bar_code } = fields
  if (!stored) return { bar_code: bar_code || vendor_bar_code, vendor_bar_code: vendor_bar_code || bar_code }
  const follows = !stored.bar_code || stored.bar_code === stored.vendor_bar_code
  return vendor_bar_code && !bar_code && follows ? { bar_code: vendor_bar_code } : {}
}

export function addItem(call: Call, body: unknown): Row {
  const fields = readFields(items, body)
  // Uploaded workbooks send `only_code`. Items have no entity, because they belong to the whole tenant.
  const item_code = fields.item_code ?? fields.only_code
  const added = addRow(call, items, { ...fields, item_code, ...barCodes(fields), entity: null })
  return admit(call.records, 'ItemMaster', added, call.user.id)
}

export function changeItem(call: Call, stored: Row, body: unknown): Row {
  const fields = Object.fromEntries(
    Object.entries(readFields(items, body, stored)).filter(([field]) => !isOwn(field)),
  )
  const right = fields.active === false ? 'delete_screen' : 'edit_screen'
  const table = right === 'delete_screen' ? items : forWriter(call, stored, items)
  return changeRow(call, table, stored.id, { ...fields, ...barCodes(fields, stored) }, right)
}

/**
 * Starts the approval of a new item. A material starts as approved up to its creator's own row, and on every
 * level where the creator's approval is enough. Other items need all approvals.
 */
export function openItemRound({ records, user, body }: Call, item: number) {
  const isMaterial = 'item_mstrs_id' in body
  openRound(records, 'ItemMaster', item, user.id, (levels, position, approver, creator) => {
    if (!isMaterial) return false
    const approvers = levels.map(({ users_id }) => toIds(users_id))
    const own = approvers.findIndex((ids) => ids.includes(creator))
    const here = approvers[position]!
    if (folded(levels[position]!.condition_apply) === 'or' && here.includes(creator)) return true
    return position < own || (position === own && here.indexOf(approver) <= here.indexOf(creator))
  })
  updateStatus(records, 'ItemMaster', item)
}
