import type { Records } from '../engine/records'
import { findTable } from '../tables'

/** Stores rows and answers their ids. */
export const adder =
  (records: Records) =>
  (table: string, rows: Record<string, unknown>[]): number[] =>
    rows.map((row) => records.insert(table, row).id)

/** Stores lists that hold little but a name, each written as one text: { region: 'Delhi, Goa' }. */
export function addNames(records: Records, lists: Record<string, string>, more: object = {}) {
  for (const [table, names] of Object.entries(lists)) {
    const { title } = findTable(table)
    for (const name of names.split(', ')) records.insert(table, { [title]: name, ...more })
  }
}

/** The ids of a list in the entity that is being filled. */
export const idsOf = (records: Records, table: string): number[] =>
  records.where(table, { entity_id: records.entity }).map(({ id }) => id)
