import type { Column } from '@/kit/lists/record-rows'

type Figure = number | string | null

/** What is sold and in stock in one range of weights. */
export interface KzmRow {
  range: string
  stk_pcs: Figure
  sale_pcs: Figure
  wrk_pcs: Figure
  reorder_pcs: Figure
  idealStock: Figure
  sale_value: Figure
  stock_value: Figure
}

export interface HestrelRow {
  weight_Range: string
  sale_Pcs: Figure
  sales_Grweight: Figure
  stk_Pcs: Figure
  stk_Grwt: Figure
  idealStock: Figure
  reorder_pcs: Figure
  stockQty: Figure
  reorder_wt: Figure
}

/** The table of a sales and stock report. */
export interface StockTable<Row> {
  /** The field that identifies a row. */
  lead: keyof Row & string
  columns: Column<Row>[]
  /** Columns of the exported list, if they differ. */
  exported?: Column<Row>[]
  /** Figures whose colour shows whether to reorder or to remove pieces. */
  signed: (keyof Row & string)[]
}

const serial = { text: 'S.no', value: 'sno' }
const figure = (text: string, value: string) => ({ text, value, align: 'end' as const })

export const kzm: StockTable<KzmRow> = {
  lead: 'range',
  columns: [
    serial,
    { text: 'Weight Range', value: 'range' },
    figure('Stock Pcs', 'stk_pcs'),
    figure('Sale Pcs', 'sale_pcs'),
    figure('Work Pcs', 'wrk_pcs'),
    figure('Reorder Pcs', 'reorder_pcs'),
    figure('Stock Rotation', 'idealStock'),
  ],
  signed: ['reorder_pcs'],
}

const hestrelColumns = [
  serial,
  { text: 'Weight Range', value: 'weight_Range' },
  figure('Sales Piece', 'sale_Pcs'),
  figure('Sales Grwt', 'sales_Grweight'),
  figure('Stock Piece', 'stk_Pcs'),
  figure('Stock grwt', 'stk_Grwt'),
  figure('Ideal Stock (pcs)', 'idealStock'),
  figure('Reorder/Remove (pcs)', 'reorder_pcs'),
  figure('Ideal Stock (wt)', 'stockQty'),
  figure('Reorder/Remove (wt)', 'reorder_wt'),
]

export const hestrel: StockTable<HestrelRow> = {
  lead: 'weight_Range',
  columns: hestrelColumns,
  exported: hestrelColumns.map((column) =>
    column.value === 'reorder_pcs' ? { ...column, text: 'Remove/Reorder (pcs)' } : column,
  ),
  signed: ['reorder_pcs', 'reorder_wt'],
}
