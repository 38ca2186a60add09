import type { Call } from '../engine/call'
import { present } from '../engine/present'
import { Refusal } from '../engine/refusal'
import type { Table } from '../engine/schema'
import { visibleRows } from '../engine/scope'
import type { Row } from '../engine/store'
import { isRecord, same, toId } from '../engine/values'
import { findTable } from '../tables'
import { question } from './list'
import { readFields, removeRow, sentRows, storeOne } from './write'

/**
 * The rows sent become the whole set of their owner. Rows that come back unchanged keep their ids, so that
 * sending a set twice leaves one set. The key names the owner in the request, when the owner's field does not.
 */
export function replaceSet(name: string, owners: string[], key?: string) {
  const table = findTable(name)
  return (call: Call) => {
    const rows = sentRows(table, call.body)
    const owner = Object.fromEntries(owners.map((field) => [field, ownerValue(call, rows, key ?? field)]))
    return { data: storeSet(call, table, rows, owner).map((row) => present(call.records, table, row)) }
  }
}

/** Makes these rows the whole set of an owner, who is told by the fields that all of them share. */
export function storeSet(
  call: Call,
  table: Table,
  rows: readonly Record<string, unknown>[],
  owner: Record<string, unknown>,
): Row[] {
  const left = visibleRows(call, table).filter((row) => holds(row, owner))
  const stored = rows.map((sent) => {
    const fields = readFields(table, { ...sent, ...owner })
    const id = toId(sent.id)
    const known = left.findIndex((row) => (id ? row.id === id : holds(row, fields)))
    const [row] = known < 0 ? [] : left.splice(known, 1)
    if (row && holds(row, fields)) return row
    return storeOne(call, table, { ...sent, ...owner, id: row?.id })
  })
  for (const { id } of left) removeRow(call, table, id, 'edit_screen')
  return stored
}

function ownerValue(call: Call, rows: Record<string, unknown>[], field: string): unknown {
  const entity = field === 'entity_id' ? call.records.entity : undefined
  const value = question(call).one(field) ?? rows[0]?.[field] ?? entity
  if (value === undefined || value === '') throw new Refusal(422, `"${field}" is missing`)
  return value
}

/** Whether a row already is as the fields say. */
export const holds = (row: Row, fields: Record<string, unknown>) =>
  Object.entries(fields).every(([name, value]) =>
    isRecord(value) || Array.isArray(value)
      ? JSON.stringify(row[name]) === JSON.stringify(value)
      : same(row[name], value),
  )
