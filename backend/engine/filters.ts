import type { Query } from './request'
import type { Table } from './schema'
import type { Row } from './store'
import { same } from './values'

/** Words that stand for "nothing chosen". */
const PLACEHOLDERS = new Set([
  'no',
  'no_data',
  '~~nodata~~',
  'nouser',
  'nostatus',
  'noDate',
  'noId',
  'fromDate',
  'toDate',
  'Start_date',
  'End_date',
  'nogoal',
  'nokpi',
  'nodept',
  'nostrategy',
  'noobjective',
  'no_depts',
  'no_assignees',
  'All',
  'Div',
  'Subdiv',
  'Empname',
  'Convet',
  '',
  'null',
  'undefined',
])

/** The values that a query key really asks for; none when it says "nothing chosen". */
export function chosen(key: string, values: string[]): string[] {
  const name = key.toLowerCase()
  return values.filter(
    (value) =>
      !PLACEHOLDERS.has(value) && ![name, `no_${name}`, `null_${name}`].includes(value.toLowerCase()),
  )
}

/** Names of the two ends of a period, both days included. */
const PERIODS = [
  ['from_date', 'to_date'],
  ['start_dt', 'end_dt'],
  ['start_date', 'end_date'],
] as const

export interface FilterOptions {
  /** Fields behind query keys that are named otherwise: { des: 'designation_id' }. */
  keys?: Record<string, string>
  /** The date that a period bounds. */
  date?: string
}

/** Keeps the rows that every filter of the query lets through. */
export function filterRows(table: Table, rows: Row[], query: Query, { keys = {}, date }: FilterOptions = {}) {
  const tests: ((row: Row) => boolean)[] = []
  if (date) {
    for (const [from, to] of PERIODS) {
      const [start] = chosen(from, query.list(from))
      const [end] = chosen(to, query.list(to))
      if (start) tests.push((row) => day(row[date]) >= start)
      if (end) tests.push((row) => day(row[date]) <= end)
    }
  }
  const periods = date ? new Set<string>(PERIODS.flat()) : undefined
  for (const [key, sent] of query.entries()) {
    const field = fieldOf(table, keys[key] ?? key)
    const values = chosen(key, sent)
    if (!field || values.length === 0 || periods?.has(key)) continue
    tests.push(
      field === 'effective_to'
        ? endTest(values[0] ?? '', query)
        : test(field, values, table.fields.has('entity')),
    )
  }
  return tests.length ? rows.filter((row) => tests.every((passes) => passes(row))) : rows
}

const day = (value: unknown) => String(value ?? '').slice(0, 10)

const GENERAL_NAMES: Record<string, string> = {
  entity: 'entity_id',
  created_by_id: 'created_by',
  updated_by_id: 'updated_by',
  created_at: 'inserted_at',
  sub_department_id: 'subdepartment_id',
  emp_no: 'empno',
  employee_no: 'empno',
}

/** The stored field behind a written name. */
export function fieldOf(table: Table, name: string): string | undefined {
  const field = table.same?.[name] ?? name
  if (table.fields.has(field)) return field === 'entity' ? 'entity_id' : field
  const general = Object.hasOwn(GENERAL_NAMES, field) ? GENERAL_NAMES[field] : undefined
  return general && table.fields.has(general) ? general : undefined
}

function test(field: string, values: string[], manyEntities: boolean) {
  const simple = new Set(values)
  const holds = (value: unknown) =>
    typeof value === 'number' || typeof value === 'string'
      ? simple.has(String(value))
      : values.some((asked) => same(value, asked))
  if (field !== 'entity_id') return (row: Row) => holds(row[field])
  // What has no entity belongs to all of them.
  return (row: Row) =>
    row.entity_id === null ||
    row.entity_id === undefined ||
    holds(row.entity_id) ||
    (manyEntities && holds(row.entity))
}

function endTest(asked: string, query: Query) {
  if (asked !== 'isNull' && asked !== 'isNotNull') return (row: Row) => same(row.effective_to, asked)
  if (query.one('active') !== undefined) return () => true
  return (row: Row) => !row.effective_to === (asked === 'isNull')
}
