import type { Call, Handler } from '../engine/call'
import { filterRows, type FilterOptions } from '../engine/filters'
import { member } from '../engine/present'
import { visibleRows } from '../engine/scope'
import type { Row } from '../engine/store'
import { findTable } from '../tables'
import { question } from './list'

interface NumberOptions extends FilterOptions {
  only?: (row: Row, call: Call) => boolean
}

const found = (call: Call, name: string, { only, ...options }: NumberOptions) => {
  const table = findTable(name)
  const rows = filterRows(call.records, table, visibleRows(call, table), question(call), options)
  return only ? rows.filter((row) => only(row, call)) : rows
}

/** How many rows there are: as the number itself, or as a row with "count". */
export const count =
  (name: string, { row, ...options }: NumberOptions & { row?: boolean } = {}): Handler =>
  (call) => {
    const { length } = found(call, name, options)
    return { data: [row ? { count: length } : length] }
  }

/** The rows with the highest or lowest value of a field; none in an empty table. */
export const extreme =
  (
    name: string,
    field: string,
    end: 'highest' | 'lowest' = 'highest',
    options: NumberOptions = {},
  ): Handler =>
  (call) => {
    const rows = found(call, name, options)
      .filter((row) => row[field] !== undefined && row[field] !== null && row[field] !== '')
      .sort((a, b) => compare(a[field], b[field]))
    const row = end === 'highest' ? rows.at(-1) : rows[0]
    return { data: row ? [row] : [] }
  }

/** Every value of a column once, in order, each in a row of its own. */
export const distinct =
  (name: string, field: string, options: NumberOptions & { as?: string } = {}): Handler =>
  (call) => {
    const table = findTable(name)
    const values = found(call, name, options).flatMap((row) => member(call.records, table, row, field))
    const known = [...new Set(values)].filter(
      (value) => value !== null && value !== undefined && value !== '',
    )
    return { data: known.sort(compare).map((value) => ({ [options.as ?? field]: value })) }
  }

const compare = (a: unknown, b: unknown) =>
  String(a).localeCompare(String(b), 'en', { numeric: true, sensitivity: 'base' })
