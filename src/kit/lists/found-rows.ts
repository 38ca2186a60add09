import { onUnmounted, toRaw } from 'vue'
import { asList, type Rows } from './listed-rows'

interface Table {
  list(): object
  /** The rows that the search leaves, on all pages and in the order of the table. */
  found(): readonly object[]
}

const tables = new Set<Table>()

/** Lets others, such as a button elsewhere on the page, know what a table has found. */
export function shareFoundRows(table: Table) {
  tables.add(table)
  onUnmounted(() => tables.delete(table))
}

/** The rows of a list that its table has found, or all of them where no table shows it. */
export function foundIn<Row>(list: Rows<Row>): readonly Row[] {
  const table = [...tables].find((one) => toRaw(one.list()) === toRaw(list))
  return (table?.found() as readonly Row[] | undefined) ?? asList(list).rows
}
