import { findTable } from '../tables'
import type { Records } from './records'
import type { Table } from './schema'
import type { Row } from './store'
import { toIds } from './values'

/** A row as it goes out: with all its fields and joined names, and never with a password. */
export function present(records: Records, table: Table, row: Row): Row {
  const { password: _, ...shown } = row
  for (const [name, { list }] of table.fields) {
    if (shown[name] === undefined && name !== 'password') shown[name] = list ? [] : null
  }
  for (const [name, field] of Object.entries(table.same)) shown[name] = shown[field]
  for (const name of Object.keys(table.names ?? {})) shown[name] = member(records, table, row, name)
  return shown as Row
}

/** A stored or joined member of a row. */
export function member(records: Records, table: Table, row: Row, name: string): unknown {
  const joined = table.names?.[name]
  if (typeof joined === 'function') return joined(row, records)
  if (joined) return follow(records, table, row, joined)
  return row[table.same[name] ?? name]
}

/** What stands at the end of a path like "lift_id.branch_id.name"; a path that ends with an id gives the title. */
export function follow(records: Records, table: Table, row: Row, path: string): unknown {
  const [name = '', ...rest] = path.split('.')
  const field = table.fields.get(name)
  if (!field?.table) return member(records, table, row, name)
  const target = findTable(field.table)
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
    return other ? valuesAt(records, findTable(target), other, rest.join('.')) : []
  })
}
