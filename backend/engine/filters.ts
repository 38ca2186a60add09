import { valuesAt } from './present'
import type { Records } from './records'
import type { Query } from './request'
import type { Row, Table } from './table'
import { same, words } from './values'

/** Words that mean "nothing chosen", and the query keys in which they do. */
const NOTHING: Record<string, string> = {
  no: `branch category design design_cls division no_of_months product rotation segment sub_division
    sub_product`,
  no_data: `bname id lcode name page size branch_id building_id client_type_id contract_no_id customer_id
    location_id route_id`,
  nouser: 'user_id',
  nostatus: 'status',
  noDate: 'from_date live_date',
  noId: 'id',
  fromDate: 'from_date',
  toDate: 'to_date',
  Start_date: 'start_dt',
  End_date: 'end_dt',
  nogoal: 'goal',
  nokpi: 'kpi',
  nodept: 'dept',
  nostrategy: 'strategy',
  noobjective: 'objective',
  no_depts: 'dept_ids',
  no_assignees: 'assignee_ids',
  no_designation_id: 'des',
  no_department_id: 'dep',
  no_branch_id: 'branch',
  no_role_id: 'role',
  no_rating_superior_id: 'rating_superior',
  no_empty_process: 'processs',
  no_empty_image: 'image',
  no_empty_roles: 'roles',
  All: 'ind industry process service temp temp_id templatename',
}

const nothing = new Set(
  Object.entries(NOTHING).flatMap(([word, keys]) => words(keys).map((key) => `${key}=${word}`)),
)

/** Returns the values to filter by, without those that mean "nothing chosen". */
export function chosen(key: string, values: string[]): string[] {
  const name = key.toLowerCase()
  return values.filter(
    (value) =>
      value !== '' &&
      value !== '~~nodata~~' &&
      !nothing.has(`${key}=${value}`) &&
      ![name, `no_${name}`, `null_${name}`].includes(value.toLowerCase()),
  )
}

/** Query keys and the fields they filter by: { des: 'designation_id', branch_id: 'customer_id.branch' }. */
export type Keys = Record<string, string>

/** Parses query keys written as text: "active des=designation_id". */
export const readKeys = (text = 'active entity_id'): Keys =>
  Object.fromEntries(
    words(text).map((word) => {
      const [key = '', field = key] = word.split('=')
      return [key, field]
    }),
  )

type Test = (row: Row) => boolean

/** Returns the rows that match the query. Only the given keys are used as filters. */
export function filterRows(records: Records, table: Table, rows: Row[], query: Query, keys: Keys): Row[] {
  const tests: Test[] = []
  for (const [key, path] of Object.entries(keys)) {
    const values = chosen(key, query.list(key))
    const field = fieldOf(table, path)
    // Without its field, the key would let all rows through.
    if (!field && !path.includes('.')) throw new Error(`${table.name} has no field for "${key}"`)
    if (values.length === 0) continue
    const holds = anyOf(values)
    if (field) tests.push(test(field, values, query, table.fields.has('entity')))
    else tests.push((row) => valuesAt(records, table, row, path).some(holds))
  }
  return tests.length ? rows.filter((row) => tests.every((passes) => passes(row))) : rows
}

/** Returns the stored field for a name or alias, if there is one. `password` is treated as unknown. */
export function fieldOf(table: Table, name: string): string | undefined {
  if (name === 'entity') return 'entity_id'
  const field = Object.hasOwn(table.same, name) ? table.same[name] : name
  return field && field !== 'password' && table.fields.has(field) ? field : undefined
}

function test(field: string, values: string[], query: Query, manyEntities: boolean): Test {
  const holds = anyOf(values)
  if (field === 'effective_to') return endTest(values[0] ?? '', query)
  if (field !== 'entity_id') return (row) => holds(row[field])
  // Rows without an entity belong to all entities.
  return (row) =>
    row.entity_id === null ||
    row.entity_id === undefined ||
    holds(row.entity_id) ||
    (manyEntities && holds(row.entity))
}

/** Returns a function that checks whether a stored value is one of `values`. */
function anyOf(values: string[]) {
  const simple = new Set(values)
  return (value: unknown) =>
    typeof value === 'number' || typeof value === 'string'
      ? simple.has(String(value))
      : values.some((asked) => same(value, asked))
}

function endTest(asked: string, query: Query): Test {
  if (asked !== 'isNull' && asked !== 'isNotNull') return (row) => same(row.effective_to, asked)
  if (query.one('active') !== undefined) return () => true
  return (row) => !row.effective_to === (asked === 'isNull')
}

const PERIODS = [
  ['start_dt', 'end_dt'],
  ['start_date', 'end_date'],
  ['from_date', 'to_date'],
  ['start_Date', 'end_Date'],
] as const

/** Returns a function that checks whether a date is in the query's period, first and last day included. */
export function inPeriod(query: Query): (moment: unknown) => boolean {
  const [from, to] = [0, 1].map((end) =>
    PERIODS.flatMap((keys) => chosen(keys[end]!, query.list(keys[end]!))).at(0),
  )
  return (moment) => {
    const day = String(moment ?? '').slice(0, 10)
    return (!from || day >= from) && (!to || (day !== '' && day <= to))
  }
}

/** Fields that lists are sorted by, unless their table names a different one. */
const ORDERS = ['sno', 'display_order', 'sequence_order']

const orderOf = (table: Table) => table.order ?? ORDERS.find((field) => table.fields.has(field))

export function inOrder(table: Table, rows: Row[]): Row[] {
  const order = orderOf(table)
  if (!order) return rows
  // Rows without a number come last.
  const place = (row: Row) => {
    const number = Number.parseFloat(String(row[order]))
    return Number.isNaN(number) ? Number.MAX_VALUE : number
  }
  return [...rows].sort((a, b) => place(a) - place(b))
}

/** Sorts a paged list newest first, unless its table has an order. */
export const newestFirst = (table: Table, rows: readonly Row[]): readonly Row[] =>
  orderOf(table)
    ? rows
    : [...rows].sort((one, other) => compareTexts(String(other.inserted_at), String(one.inserted_at)))

/** Sorts rows by a date, the earliest first. */
export const earliestFirst = (date: string, rows: readonly Row[]): readonly Row[] =>
  rows.toSorted((one, other) => compareTexts(String(one[date] ?? ''), String(other[date] ?? '')))

/** Returns 0 for equal strings, so rows saved at the same moment keep their order. */
const compareTexts = (one: string, other: string) => (one < other ? -1 : Number(one > other))
