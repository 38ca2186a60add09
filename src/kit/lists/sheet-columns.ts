import type { SheetColumn } from '../values/sheets'
import { cellText, type Column } from './record-rows'

/** The columns of a list as those of its workbook. What stands at the right are figures, and can be summed up. */
export const sheetColumns = <Row extends object>(
  columns: readonly Column<Row>[],
  { numbered = true } = {},
): SheetColumn<Row>[] => [
  ...(numbered ? [{ text: 'S.No.', value: (_: Row, index: number) => index + 1 }] : []),
  ...columns.map((column) => ({
    text: column.text,
    value(row: Row) {
      const text = cellText(column, row)
      return column.align === 'end' && /^-?\d+(\.\d+)?$/.test(text) ? Number(text) : text
    },
  })),
]
