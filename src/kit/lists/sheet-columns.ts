import type { SheetColumn } from '../values/sheets'
import { cellText, cellValue, SERIAL, type Column } from './record-rows'

/** Returns what the list shows. Numbers stay numbers, unless their column has a `format`. */
const sheetValue = <Row extends object>(column: Column<Row>, row: Row): unknown => {
  const value = cellValue(column, row)
  return column.format || typeof value === 'string' || Array.isArray(value) ? cellText(column, row) : value
}

const numberOf = (_: unknown, index: number) => index + 1

/**
 * Returns the columns of a list as columns of a workbook, with the row numbers first if `numbered` is given.
 */
export const sheetColumns = <Row extends object>(
  columns: readonly (Column<Row> | SheetColumn<Row>)[],
  numbered?: string,
): SheetColumn<Row>[] => [
  ...(numbered ? [{ text: numbered, value: numberOf }] : []),
  ...columns.map((column) => {
    const { text, value, align } = column
    if (typeof value === 'function') return { text, value, align }
    const read = (row: Row) => sheetValue({ ...column, value }, row)
    return { text, value: value === SERIAL ? numberOf : read, align }
  }),
]
