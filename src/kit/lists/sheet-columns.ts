import type { SheetColumn } from '../values/sheets'
import { cellText, type Column } from './record-rows'

/** The columns of a list as those of its workbook. */
export const sheetColumns = <Row extends object>(
  columns: readonly Column<Row>[],
  { numbered = true } = {},
): SheetColumn<Row>[] => [
  ...(numbered ? [{ text: 'S.No.', value: (_: Row, index: number) => index + 1 }] : []),
  ...columns.map((column) => ({
    text: column.text,
    align: column.align,
    value: (row: Row) => cellText(column, row),
  })),
]
