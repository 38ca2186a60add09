import { fixtwo } from '@/kit/values/amounts'
import { isBlank } from '@/kit/values/ids'
import { formatDate } from '@/kit/values/display-filters'

/** A figure of the dashboard: the address it is loaded from, and its field in the first row. */
interface Figure {
  label: string
  address: (typeof FIGURE_READS)[number]
  field: string
  format?: (value: unknown) => string
}

export const FIGURE_READS = ['averageorderper_pcs', 'lastordereddate', 'pending_count', 'totalsales'] as const

export const figures: Figure[] = [
  { label: 'Total orders', address: 'averageorderper_pcs', field: 'order_count' },
  { label: 'Pieces produced', address: 'averageorderper_pcs', field: 'totalpcs' },
  { label: 'Average per piece', address: 'averageorderper_pcs', field: 'avgperpcs', format: fixtwo },
  { label: 'Last order date', address: 'lastordereddate', field: 'lastdate', format: formatDate },
  { label: 'Pending orders', address: 'pending_count', field: 'count' },
  { label: 'Pending pieces', address: 'pending_count', field: 'pcs' },
  { label: 'Total sales', address: 'totalsales', field: 'totalsales' },
  { label: 'Pieces sold', address: 'totalsales', field: 'pcs' },
]

/** Figures with fixed values. They are not loaded from the server. */
export const FIXED = [
  { label: 'Receivable days', value: 7, detail: 'Example only' },
  { label: 'Total outstanding', value: 10, detail: 'Example only' },
]

/** Returns the text of a figure, or "-" if the response does not include it. */
export function figureText({ field, format }: Figure, row: Record<string, unknown>): string {
  const value = row[field]
  if (isBlank(value)) return '-'
  return format ? format(value) : String(value)
}
