import type { Call } from '../engine/call'
import { present } from '../engine/present'
import { Refusal } from '../engine/refusal'
import { visibility } from '../engine/scope'
import type { Row, Table } from '../engine/table'
import { isRecord, same, toId } from '../engine/values'
import { findTable } from '../tables'
import { question } from './list'
import { addRow, readFields, removeRow, sentRows, storeOne } from './write'

/**
 * Returns a handler that replaces all rows of an owner with those sent. Unchanged rows keep their ids, so
 * sending a set twice leaves one set. `key` names the owner in the request, if the owner's field does not.
 */
export function replaceSet(name: string, owners: string[], key?: string) {
  const table = findTable(name)
  return (call: Call) => {
    const rows = sentRows(table, call.body)
    const owner = Object.fromEntries(owners.map((field) => [field, ownerValue(call, rows, key ?? field)]))
    return { data: storeSet(call, table, rows, owner).map((row) => present(call.records, table, row)) }
  }
}

/** Replaces all rows of an owner, given by the fields that the rows have in common. Each row has to name it. */
export function storeSet(
  call: Call,
  table: Table,
  rows: readonly Record<string, unknown>[],
  owner: Record<string, unknown>,
): Row[] {
  const missing = Object.keys(owner).find(
    (field) => table.fields.get(field)?.table && !rows.every((row) => same(row[field], owner[field])),
  )
  if (missing) throw new Refusal(422, `"${missing}" is missing or wrong in a record of ${table.name}.`)
  const left = new Map(
    call.records
      .where(table.name, owner)
      .filter(visibility(call, table))
      .map((row) => [row.id, row]),
  )
  const likeThese = finder([...left.values()])
  const stored = rows.map((sent) => {
    const fields = readFields(table, { ...sent, ...owner })
    const id = toId(sent.id)
    const row = id ? left.get(id) : likeThese(fields).find((one) => left.has(one.id))
    if (row) left.delete(row.id)
    if (row && holds(row, fields)) return row
    return storeOne(call, table, { ...sent, ...owner, id: row?.id })
  })
  for (const id of left.keys()) removeRow(call, table, id, 'edit_screen')
  return stored
}

/** Adds rows to those that an owner already has. */
export const addToSet = (
  call: Call,
  table: Table,
  rows: readonly Record<string, unknown>[],
  owner: Record<string, unknown>,
): Row[] => rows.map((sent) => addRow(call, table, { ...sent, ...owner }))

/** Returns a function that finds rows by their fields. It uses indexes, as a set can have thousands. */
function finder(rows: readonly Row[]) {
  const textOf = (value: unknown) =>
    typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? '')
  const keyOf = (names: string[], row: Record<string, unknown>) =>
    JSON.stringify(names.map((name) => textOf(row[name])))
  const index = (names: string[]) => {
    const byKey = new Map<string, Row[]>()
    for (const row of rows) {
      const key = keyOf(names, row)
      const alike = byKey.get(key)
      if (alike) alike.push(row)
      else byKey.set(key, [row])
    }
    return byKey
  }
  // The rows of a set nearly always have the same fields, so there are few indexes.
  const indexes = new Map<string, Map<string, Row[]>>()
  return (fields: Record<string, unknown>): Row[] => {
    const names = Object.keys(fields)
    const known = indexes.get(names.join()) ?? index(names)
    indexes.set(names.join(), known)
    return known.get(keyOf(names, fields)) ?? []
  }
}

function ownerValue(call: Call, rows: Record<string, unknown>[], field: string): unknown {
  const entity = field === 'entity_id' ? call.records.entity : undefined
  const value = question(call).one(field) ?? rows[0]?.[field] ?? entity
  if (value === undefined || value === '') throw new Refusal(422, `"${field}" is missing.`)
  return value
}

/** Whether a row already has these values. */
export const holds = (row: Row, fields: Record<string, unknown>) =>
  Object.entries(fields).every(([name, value]) =>
    isRecord(value) || Array.isArray(value)
      ? JSON.stringify(row[name]) === JSON.stringify(value)
      : same(row[name], value),
  )
