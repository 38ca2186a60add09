import type { Call, Handler } from '../engine/call'
import {
  chosen,
  earliestFirst,
  filterRows,
  inOrder,
  inPeriod,
  type Keys,
  newestFirst,
  readKeys,
} from '../engine/filters'
import { presenter, reader } from '../engine/present'
import type { Query } from '../engine/request'
import { visibleRows } from '../engine/scope'
import type { Names, Row, Table } from '../engine/table'
import { isRecord, same, toBoolean, toId, words } from '../engine/values'
import { findTable } from '../tables'

export interface ListOptions {
  /** Query keys that filter the list, beside the values in the address. Default: "active entity_id". */
  by?: string
  /** The fields of the rows, if they are not those of the table's own list. */
  answers?: string
  /** Fields that the real service has not promised for this list. */
  proposed?: string
  /** Values that the rows must have. */
  where?: Record<string, unknown>
  /** A further condition for the rows. */
  only?: (row: Row, call: Call) => boolean
  /** Conditions that are prepared once per request, such as the user's branches. */
  when?: ((call: Call) => (row: Row) => boolean)[]
  /** The field with the date that has to be in the query's period. */
  date?: string
  /** The field with the date by which the rows are sorted. By default, pages begin with the newest rows. */
  sortedBy?: string
  /** Joined fields of this list, in addition to those of the table. */
  names?: Names
  /** If set, the response also holds all rows, with only these fields, beside the requested page. */
  total?: string
  /** Fields that the text search looks in. Default: all that users can read. */
  search?: string
}

/**
 * Returns a handler for a list with its own address. It filters by the query, the body and the values in its
 * address, which are named after the fields they are compared with
 * ("subdepartment/:department_id/getbydepartment").
 */
export function list(name: string, options: ListOptions = {}): Handler {
  const { where = {}, only, when = [], date, names = {} } = options
  const stored = findTable(name)
  const table = { ...stored, names: { ...stored.names, ...names } }
  const keys = readKeys(options.by)
  const fixed = Object.entries(where)
  return (call) => {
    const query = question(call)
    const isAsked = date && inPeriod(query)
    const tests = when.map((test) => test(call))
    const candidates = visibleRows(call, table).filter(
      (row) =>
        fixed.every(([field, value]) => same(row[field], value)) &&
        (!only || only(row, call)) &&
        tests.every((passes) => passes(row)) &&
        (!isAsked || isAsked(row[date])),
    )
    const found = inOrder(
      table,
      filterRows(call.records, table, candidates, query, { ...ownKeys(call), ...keys }),
    )
    return page(call, table, found, query, options)
  }
}

/** Returns the query keys in an address, which are named after the fields they are compared with. */
export const ownKeys = ({ path }: Call): Keys => readKeys(Object.keys(path).join(' '))

/** Returns the values in the query, the address and the body of a request as one query. */
export const question = ({ query, path, body }: Call): Query =>
  query.with(path).with(isRecord(body) ? body : {})

/** Returns a filter for rows whose field contains the text sent under this key. */
export const holding =
  (key: string, field: string) =>
  ({ query }: Call) => {
    const [text = ''] = chosen(key, query.list(key))
    const wanted = text.trim().toLowerCase()
    return (row: Row) => mentions(row[field], wanted)
  }

const SEARCHES = ['search_Text_value', 'text_search_query', 'inc_table_search', 'at_search']

function page(call: Call, table: Table, found: Row[], query: Query, options: ListOptions) {
  const { total, answers, proposed = '' } = options
  const [text] = SEARCHES.flatMap((key) => chosen(key, query.list(key)))
  const rows = text?.trim() ? mentioning(call, table, found, text, options.search) : found
  const count = rows.length
  if (toBoolean(query.one('count'))) return { data: [{ count }] }

  const number = query.one('is_off_set') === 'false' ? undefined : toId(query.one('page'))
  const size = toId(query.one('size') ?? query.one('pageSize') ?? query.one('limit')) ?? 10
  const offered = answers === undefined ? table.lists : words(answers)
  const members = call.withProposals ? offered : offered.filter((name) => !words(proposed).includes(name))
  const sorted = () => (options.sortedBy ? earliestFirst(options.sortedBy, rows) : newestFirst(table, rows))
  const shown = number ? sorted().slice((number - 1) * size, number * size) : rows
  return {
    data: shown.map(presenter(call.records, table, members)),
    ...(number || toBoolean(query.one('is_total')) ? { count } : {}),
    ...(toBoolean(query.one('count_flag')) ? { total_count: count } : {}),
    ...(total ? { total_data: membersOf(call, table, rows, words(total)) } : {}),
  }
}

function membersOf({ records }: Call, table: Table, rows: readonly Row[], names: readonly string[]) {
  const readers = names.map((name) => [name, reader(records, table, name)] as const)
  return rows.map((row) => {
    const members: Record<string, unknown> = {}
    for (const [name, read] of readers) {
      const value = read(row)
      // Empty values would make up half of the response.
      if (value !== null && value !== undefined) members[name] = value
    }
    return members
  })
}

/** Returns the rows that contain a text, ignoring case. */
function mentioning(call: Call, table: Table, rows: Row[], text: string, names?: string) {
  const wanted = text.trim().toLowerCase()
  const searched = names ? words(names) : readable(table)
  const readers = searched.map((name) => reader(call.records, table, name))
  return rows.filter((row) => readers.some((read) => mentions(read(row), wanted)))
}

/** Returns the fields that users can read, which excludes ids of other records. */
const readable = ({ fields, names = {} }: Table) => [
  ...[...fields].flatMap(([name, field]) => (field.table || name === 'password' ? [] : name)),
  ...Object.keys(names),
]

const mentions = (value: unknown, text: string) =>
  (typeof value === 'string' || typeof value === 'number') && String(value).toLowerCase().includes(text)
