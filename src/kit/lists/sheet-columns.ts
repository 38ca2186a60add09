import type { SheetColumn } from '../values/sheets'
import { cellText, cellValue, SERIAL, type Column } from './record-rows'

/** What the list shows; numbers without a form of their own stay what they are. */
const sheetValue = <Row extends object>(column: Column<Row>, row: Row): unknown => {
  const value = cellValue(column, row)
  return column.format || typeof value === 'string' || Array.isArray(value) ? cellText(column, row) : value
}

const numberOf = (_: unknown, index: number) => index + 1

/** The columns of a list as those of its workbook; the first one can number the rows. */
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
