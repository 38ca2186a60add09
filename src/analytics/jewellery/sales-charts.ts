import { axesOptions } from '@/kit/charts/axes-options'
import { seriesOptions } from '@/kit/charts/series-options'
import type { OrderTrend } from './use-sales-dashboard'

/** Returns the chart of sales and sold pieces by month, quarter or year. */
export const salesOptions = (rows: readonly { month: string; sales: unknown; pcs: unknown }[]) =>
  axesOptions(
    rows.map(({ month }) => month),
    [{ title: 'sales' }, { title: 'pcs', suffix: ' pcs', opposite: true, wideOnly: true }],
    [
      { name: 'Sales', kind: 'column', axis: 0, values: rows.map(({ sales }) => sales) },
      {
        name: 'pcs',
        kind: 'spline',
        axis: 1,
        suffix: ' pcs',
        values: rows.map(({ pcs }) => Number.parseInt(String(pcs))),
      },
    ],
  )

/** Returns the chart of orders received and delivered. The response leaves out months without a delivery. */
export function trendOptions({ received, delivered }: OrderTrend) {
  const values = new Map(delivered.map(({ month, value }) => [month, value]))
  const whole = (value: unknown) => Number.parseInt(String(value ?? 0))
  return seriesOptions(
    'line',
    received.map(({ month }) => month),
    [
      { name: 'No. of orders received', values: received.map(({ value }) => whole(value)) },
      { name: 'No. of orders delivered', values: received.map(({ month }) => whole(values.get(month))) },
    ],
    { values: 'Number of Orders' },
  )
}
