import type { Call, Handler } from '../engine/call'
import { filterRows, readKeys } from '../engine/filters'
import { visibleRows } from '../engine/scope'
import { findTable } from '../tables'
import { list, question, type ListOptions } from './list'

/** The highest value of a field with the id of its row; none in an empty table. */
export const highest =
  (name: string, field: string, by?: string): Handler =>
  (call) => {
    const row = valued(call, name, field, by).at(-1)
    return { data: row ? [{ id: row.id, [field]: row[field] }] : [] }
  }

/** How many rows the address names. */
export const count =
  (name: string, options?: ListOptions): Handler =>
  (call) => {
    const { data } = list(name, options)(call) as { data: unknown[] }
    return { data: data.length }
  }

/** The rows asked for that have a value in the field, in its order. */
function valued(call: Call, name: string, field: string, by?: string) {
  const table = findTable(name)
  return filterRows(call.records, table, visibleRows(call, table), question(call), readKeys(by))
    .filter((row) => row[field] !== undefined && row[field] !== null && row[field] !== '')
    .sort((a, b) => compare(a[field], b[field]))
}

const compare = (a: unknown, b: unknown) =>
  String(a).localeCompare(String(b), 'en', { numeric: true, sensitivity: 'base' })
