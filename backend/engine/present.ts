import type { Records } from './records'
import type { Row, Table } from './table'
import { toIds } from './values'

/** Returns a single record as it is sent, with only the fields that its table defines for that. */
export const present = (records: Records, table: Table, row: Row): Row =>
  presenter(records, table, table.record)(row)

/** Returns a function that reduces rows to the fields sent to the client, by default those for lists. */
export function presenter(records: Records, table: Table, members: readonly string[] = table.lists) {
  const names = members.filter((name) => name !== '*')
  const readers = names.map(
    (name) => [name, reader(records, table, name), table.fields.get(name)?.list ? [] : null] as const,
  )
  const blank = names.length < members.length ? undefined : blankRow(['id', ...names])
  return (row: Row): Row => {
    const shown = blank ? { ...blank, id: row.id } : withoutPassword(row)
    for (const [name, read, empty] of readers) shown[name] = read(row) ?? empty
    return shown
  }
}

function withoutPassword({ password: _, ...shown }: Row): Row {
  return shown
}

/** Returns an empty row to copy and fill, which is much faster than adding field by field. */
export const blankRow = (names: readonly string[]) =>
  Object.fromEntries(names.map((name) => [name, null])) as unknown as Row

/** Returns a stored or joined field of a row. */
export const member = (records: Records, table: Table, row: Row, name: string): unknown =>
  reader(records, table, name)(row)

/** Returns a function that reads one field of many rows, and looks up each joined record once. */
export function reader(records: Records, table: Table, name: string): (row: Row) => unknown {
  const joined = table.names?.[name]
  if (typeof joined === 'function') return (row) => joined(row, records)
  if (!joined) {
    const field = table.same[name] ?? name
    return (row) => row[field]
  }
  return pathReader(records, table, joined)
}

function pathReader(records: Records, table: Table, path: string): (row: Row) => unknown {
  const [name = '', ...rest] = path.split('.')
  const field = table.fields.get(name)
  if (!field?.table) return reader(records, table, name)
  if (field.list) return (row) => follow(records, table, row, path)
  const target = records.schema.find(field.table)
  const read = pathReader(records, target, rest.join('.') || target.title)
  const known = new Map<unknown, unknown>()
  return (row) => {
    const id = row[name]
    if (!known.has(id)) {
      const [other] = toIds(id).flatMap((one) => records.get(target.name, one) ?? [])
      known.set(id, other ? read(other) : null)
    }
    return known.get(id)
  }
}

/** Returns the value at the end of a path like "lift_id.branch_id.name". An id becomes a title. */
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

/** Returns the ids or other values at the end of a path like "contract_id.customer_id". */
export function valuesAt(records: Records, table: Table, row: Row, path: string): unknown[] {
  const [name = '', ...rest] = path.split('.')
  const target = table.fields.get(name)?.table
  if (rest.length === 0 || !target) return [row[name]].flat()
  return toIds(row[name]).flatMap((id) => {
    const other = records.get(target, id)
    return other ? valuesAt(records, records.schema.find(target), other, rest.join('.')) : []
  })
}
