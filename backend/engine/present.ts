import type { Records } from './records'
import type { Table } from './schema'
import type { Row } from './store'
import { toIds } from './values'

/** A row as it goes out: with all its fields and joined names, and never with a password. */
export const present = (records: Records, table: Table, row: Row): Row => presenter(records, table)(row)

/** The same for many rows of one answer. */
export function presenter(records: Records, table: Table): (row: Row) => Row {
  const names = Object.keys(table.names ?? {}).map((name) => [name, reader(records, table, name)] as const)
  return (row) => {
    const { password: _, ...shown } = row
    for (const [name, { list }] of table.fields) {
      if (shown[name] === undefined && name !== 'password') shown[name] = list ? [] : null
    }
    for (const [name, field] of Object.entries(table.same)) shown[name] = shown[field]
    for (const [name, read] of names) shown[name] = read(row)
    return shown as Row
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
