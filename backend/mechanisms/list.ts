import type { Call, Handler } from '../engine/call'
import { chosen, filterRows, inOrder, needField, type FilterOptions } from '../engine/filters'
import { member, present } from '../engine/present'
import type { Query } from '../engine/request'
import type { Names, Table } from '../engine/schema'
import { visibleRow, visibleRows } from '../engine/scope'
import type { Row } from '../engine/store'
import { isRecord, same, toBoolean, toId } from '../engine/values'
import { findTable } from '../tables'

interface ListOptions extends FilterOptions {
  /** What every row has to hold. */
  where?: Record<string, unknown>
  /** Any other condition. */
  only?: (row: Row, call: Call) => boolean
  /** Members joined for this list beside those of the table. */
  names?: Names
  /** The member that holds the rows, when it is not "data". */
  as?: string
  /** All rows go out too, beside the page asked for, with these members. */
  total?: readonly string[]
}

/**
 * A read under a name of its own: filtered by its query, its body and the values in its address, which are
 * named after the fields that they are compared with ("subdepartment/:department_id/getbydepartment").
 */
export function list(name: string, options: ListOptions = {}): Handler {
  const table = withNames(findTable(name), options.names)
  const { where = {}, only, as = 'data' } = options
  const fixed = Object.entries(where)
  return (call) => {
    for (const key of Object.keys(call.path)) needField(table, key, options.keys)
    const query = question(call)
    const candidates = visibleRows(call, table).filter(
      (row) => fixed.every(([field, value]) => same(row[field], value)) && (!only || only(row, call)),
    )
    const found = inOrder(table, filterRows(call.records, table, candidates, query, options))
    return page(call, table, found, query, as, options.total)
  }
}

/** One record under a name of its own, its id in the address or the query. */
export function record(name: string, { names }: Pick<ListOptions, 'names'> = {}): Handler {
  const table = withNames(findTable(name), names)
  return (call) => {
    const id = Object.values(call.path)[0] ?? call.query.one('id')
    return { data: present(call.records, table, visibleRow(call, table, id)) }
  }
}

export const withNames = (table: Table, names?: Names): Table =>
  names ? { ...table, names: { ...table.names, ...names } } : table

/** Everything that a request asks with, wherever it stands. */
export const question = ({ query, path, body }: Call): Query =>
  query.with(path).with(isRecord(body) ? body : {})

const SEARCHES = ['search_Text_value', 'text_search_query', 'inc_table_search', 'at_search']

function page(call: Call, table: Table, found: Row[], query: Query, as: string, total?: readonly string[]) {
  const show = (rows: Row[]) => rows.map((row) => present(call.records, table, row))
  const text = SEARCHES.flatMap((key) => chosen(key, query.list(key)))[0]
    ?.trim()
    .toLowerCase()
  let rows = found
  let whole = total && membersOf(call, table, found, total)
  if (text) {
    const holds = (whole ?? show(found)).map((row) =>
      Object.values(row).some((value) => mentions(value, text)),
    )
    rows = found.filter((_, place) => holds[place])
    whole = whole?.filter((_, place) => holds[place])
  }
  const count = rows.length
  if (toBoolean(query.one('count'))) return { [as]: [{ count }] }

  const number = query.one('is_off_set') === 'false' ? undefined : toId(query.one('page'))
  const size = toId(query.one('size') ?? query.one('pageSize')) ?? 10
  return {
    [as]: show(number ? rows.slice((number - 1) * size, number * size) : rows),
    ...(number || toBoolean(query.one('is_total')) ? { count } : {}),
    ...(toBoolean(query.one('count_flag')) ? { total_count: count } : {}),
    ...(whole ? { total_data: whole } : {}),
  }
}

/** These members of many rows; what is joined through one id is looked up once. */
function membersOf({ records }: Call, table: Table, rows: readonly Row[], names: readonly string[]) {
  const readers = names.map((name) => {
    const read = (row: Row) => member(records, table, row, name) ?? null
    const path = table.names?.[name]
    if (typeof path !== 'string') return { name, read }
    const field = path.split('.')[0]!
    const known = new Map<unknown, unknown>()
    return {
      name,
      read(row: Row) {
        if (!known.has(row[field])) known.set(row[field], read(row))
        return known.get(row[field])
      },
    }
  })
  return rows.map((row) => {
    const members: Record<string, unknown> = {}
    for (const { name, read } of readers) members[name] = read(row)
    return members
  })
}

const mentions = (value: unknown, text: string) =>
  (typeof value === 'string' || typeof value === 'number') && String(value).toLowerCase().includes(text)
