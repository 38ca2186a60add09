import type { Records } from './records'
import type { Table } from './schema'
import type { Row } from './store'
import { toIds } from './values'

/** A single record as it goes out: with its own members and no others, as a screen would count on what it gets. */
export const present = (records: Records, table: Table, row: Row): Row =>
  presenter(records, table, table.record)(row)

/** The same for the rows of a list. */
export function presenter(records: Records, table: Table, members: readonly string[] = table.lists) {
  const whole = members.includes('*')
  const readers = members
    .filter((name) => name !== '*')
    .map((name) => [name, reader(records, table, name), table.fields.get(name)?.list ? [] : null] as const)
  return (row: Row): Row => {
    const { password: _, ...stored } = row
    const shown: Row = whole ? (stored as Row) : { id: row.id }
    for (const [name, read, empty] of readers) shown[name] = read(row) ?? empty
    return shown
  }
}

/** A stored or joined member of a row. */
export const member = (records: Records, table: Table, row: Row, name: string): unknown =>
  reader(records, table, name)(row)

/** Reads one member of many rows; what is joined through one id is looked up once. */
export function reader(records: Records, table: Table, name: string): (row: Row) => unknown {
  const joined = table.names?.[name]
  if (typeof joined === 'function') return (row) => joined(row, records)
  if (!joined) {
    const field = table.same[name] ?? name
    return (row) => row[field]
  }
  const read = (row: Row) => follow(records, table, row, joined)
  const [id = ''] = joined.split('.')
  if (!table.fields.get(id)?.table) return read
  const known = new Map<unknown, unknown>()
  return (row) => {
    if (!known.has(row[id])) known.set(row[id], read(row))
    return known.get(row[id])
  }
}

/** What stands at the end of a path like "lift_id.branch_id.name"; a path that ends with an id gives the title. */
export function follow(records: Records, table: Table, row: Row, path: string): unknown {
  const [name = '', ...rest] = path.split('.')
  const field = table.fields.get(name)
  if (!field?.table) return member(records, table, row, name)
  const target = records.schema.find(field.table)
  const found = toIds(row[name]).flatMap((id) => {
    const other = records.get(target.name, id)
    return other ? [follow(records, target, other, rest.join('.') || target.title)] : []
  })
  return field.list ? found : (found[0] ?? null)
}

/** The ids or values themselves at the end of a path like "contract_id.customer_id". */
export function valuesAt(records: Records, table: Table, row: Row, path: string): unknown[] {
  const [name = '', ...rest] = path.split('.')
  const target = table.fields.get(name)?.table
  if (rest.length === 0 || !target) return [row[name]].flat()
  return toIds(row[name]).flatMap((id) => {
    const other = records.get(target, id)
    return other ? valuesAt(records, records.schema.find(target), other, rest.join('.')) : []
  })
}
