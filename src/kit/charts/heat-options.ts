import type { EChartsCoreOption } from 'echarts/core'
import { NARROW } from './narrow'
import { LABELLED, TEXT_ONLY } from './series-options'

/** A value for every pair of a column and a row. */
export interface HeatMap {
  columns: readonly string[]
  /** From the top. */
  rows: readonly string[]
  /** Column, row and value of each cell. */
  points: readonly (readonly [column: number, row: number, value: number])[]
}

/** A heat map between two colours; each cell says its value. */
export function heatOptions(
  { columns, rows, points }: HeatMap,
  tooltip: (column: string, row: string, value: number) => string,
  colors: readonly [string, string],
): EChartsCoreOption {
  const values = points.map(([, , value]) => value)
  const rowNames = (isNarrow: boolean) => ({
    yAxis: {
      axisLabel: {
        width: 140,
        overflow: 'truncate',
        formatter: (name: string) => (isNarrow ? name.slice(0, 1) : name),
      },
    },
  })
  const baseOption = {
    grid: { left: 8, right: 8, top: 40, bottom: 50, ...LABELLED },
    tooltip: {
      ...TEXT_ONLY,
      formatter: ({ data }: { data: HeatMap['points'][number] }) =>
        tooltip(columns[data[0]]!, rows[data[1]]!, data[2]),
    },
    xAxis: { type: 'category', data: [...columns] },
    yAxis: { type: 'category', data: [...rows], inverse: true },
    visualMap: {
      min: 0,
      max: values.reduce((highest, value) => Math.max(highest, value), 1),
      inRange: { color: [...colors] },
      // The cells say their values themselves.
      show: false,
    },
    series: [
      {
        type: 'heatmap',
        data: points.map((point) => [...point]),
        label: { show: true, color: '#000000' },
        itemStyle: { borderWidth: 0.3, borderColor: '#D3D3D3' },
      },
    ],
  }
  return { ...baseOption, media: [{ query: NARROW, option: rowNames(true) }, { option: rowNames(false) }] }
}
