/*
 * Guards records that count as settled by their table's own `when` rule, or through a record above
 * them. Changes and removals are checked separately, and both end in the same 403 refusal. Only
 * changes can pass as a later step; removals have no such exception.
 */
import type { Call } from '../engine/call'
import type { Records } from '../engine/records'
import { Refusal } from '../engine/refusal'
import { isUnchanged } from '../engine/scope'
import type { Row, Table } from '../engine/table'
import { words } from '../engine/values'
import { stateOf } from '../tables/states'

type Fields = Record<string, unknown>

/** Rejects changes to a record that has been decided on, and to its rows, except for later steps. */
export function checkSettled(call: Call, table: Table, fields: Fields, row?: Row) {
  // Without a stored row, every sent field counts as changed.
  const changed = Object.keys(fields).filter((name) => !row || !isUnchanged(row[name], fields[name]))
  // Sending a settled record again with the same values is therefore accepted.
  if (row && changed.length === 0) return
  const isSettled = row && table.settled?.when(row, call.records) && !isLaterStep(table, row, fields, changed)
  // A later step only lifts the record's own lock; a settled owner still refuses the change. For a
  // new record, the owner comes from the sent fields.
  if (isSettled || belongsToSettled(call.records, table, { ...row, ...fields })) refuse()
}

export function checkRemoval(call: Call, table: Table, row: Row) {
  if (table.settled?.when(row, call.records) || belongsToSettled(call.records, table, row)) refuse()
}

function refuse(): never {
  throw new Refusal(403, 'This has already been decided on, and can no longer be changed.')
}

/** Whether a change is a later step of an approved record, which stays approved or is cancelled. */
function isLaterStep({ settled }: Table, row: Row, fields: Fields, changed: readonly string[]): boolean {
  if (settled?.but === '*') return true
  const later = words(settled?.but)
  const after = stateOf(changed.includes('status') ? fields.status : row.status)
  // Moving from approved to cancelled passes only if `but` lists `status` and every other changed
  // field.
  return (
    stateOf(row.status) === 'approved' &&
    (after === 'approved' || after === 'cancelled') &&
    changed.every((name) => later.includes(name))
  )
}

function belongsToSettled(records: Records, { follows, owner = '', fields }: Table, row: Fields): boolean {
  const name = fields.get(owner)?.table
  const parentRow = name && !follows ? records.get(name, row[owner]) : undefined
  if (!name || !parentRow) return false
  const parent = records.schema.find(name)
  // Climbs from owner to owner until one is settled, or a table has `follows` or no owner row.
  return Boolean(parent.settled?.when(parentRow, records)) || belongsToSettled(records, parent, parentRow)
}
