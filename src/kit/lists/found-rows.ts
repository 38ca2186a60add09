import { onUnmounted, toRaw } from 'vue'
import { asList, type Rows } from './listed-rows'

interface Table {
  list(): object
  /** Returns the rows that match the search, on all pages and in the order of the table. */
  found(): readonly object[]
}

const tables = new Set<Table>()

/** Lets other parts of the page, such as an export button, use the rows that a table has found. */
export function shareFoundRows(table: Table) {
  tables.add(table)
  onUnmounted(() => tables.delete(table))
}

/** Returns the rows of a list that its table has found, or all rows if no table shows it. */
export function foundIn<Row>(list: Rows<Row>): readonly Row[] {
  const table = [...tables].find((one) => toRaw(one.list()) === toRaw(list))
  return (table?.found() as readonly Row[] | undefined) ?? asList(list).rows
}
