import type { SheetColumn } from '../values/sheets'
import { cellText, type Column } from './record-rows'

/** What stands at the right are figures: they can be summed up in a workbook. */
export function sheetCell<Row extends object>(column: Column<Row>, row: Row): string | number {
  const text = cellText(column, row)
  return column.align === 'end' && /^-?\d+(\.\d+)?$/.test(text) ? Number(text) : text
}

/** The columns of a list as those of its workbook. */
export const sheetColumns = <Row extends object>(
  columns: readonly Column<Row>[],
  { numbered = true } = {},
): SheetColumn<Row>[] => [
  ...(numbered ? [{ text: 'S.No.', value: (_: Row, index: number) => index + 1 }] : []),
  ...columns.map((column) => ({
    text: column.text,
    value: (row: Row) => sheetCell(column, row),
  })),
]
