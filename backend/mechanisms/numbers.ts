import type { Call, Handler } from '../engine/call'
import { filterRows, readKeys } from '../engine/filters'
import { visibleRows } from '../engine/scope'
import { findTable } from '../tables'
import { list, question, type ListOptions } from './list'

/** Returns a handler for the highest value of a field, with the id of its row. */
export const highest =
  (name: string, field: string, by?: string): Handler =>
  (call) => {
    const row = valued(call, name, field, by).at(-1)
    return { data: row ? [{ id: row.id, [field]: row[field] }] : [] }
  }

/** Returns a handler that counts the rows of a list. */
export const count =
  (name: string, options?: ListOptions): Handler =>
  (call) => {
    const { data } = list(name, options)(call) as { data: unknown[] }
    return { data: data.length }
  }

/** Returns the rows that match the query and have a value in this field, sorted by it. */
function valued(call: Call, name: string, field: string, by?: string) {
  const table = findTable(name)
  return filterRows(call.records, table, visibleRows(call, table), question(call), readKeys(by))
    .filter((row) => row[field] !== undefined && row[field] !== null && row[field] !== '')
    .sort((a, b) => compare(a[field], b[field]))
}

const compare = (a: unknown, b: unknown) =>
  String(a).localeCompare(String(b), 'en', { numeric: true, sensitivity: 'base' })
