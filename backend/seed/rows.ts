import type { Records } from '../engine/records'
import { findTable } from '../tables'

/** Returns a function that adds rows to a table and returns their ids. */
export const adder =
  (records: Records) =>
  (table: string, rows: Record<string, unknown>[]): number[] =>
    rows.map((row) => records.insert(table, row).id)

/** Adds rows that have little more than a name, from comma-separated strings: { region: 'Delhi, Goa' }. */
export function addNames(records: Records, lists: Record<string, string>, more: object = {}) {
  for (const [table, names] of Object.entries(lists)) {
    const { title } = findTable(table)
    for (const name of names.split(', ')) records.insert(table, { [title]: name, ...more })
  }
}

/** Returns the ids of a table's rows in the current entity. */
export const idsOf = (records: Records, table: string): number[] =>
  records.where(table, { entity_id: records.entity }).map(({ id }) => id)
