import type { EChartsCoreOption } from 'echarts/core'
import { NARROW } from './narrow'
import { LABELLED, TEXT_ONLY } from './series-options'

/** The data of a heat map: a value for each pair of a column and a row. */
export interface HeatMap {
  columns: readonly string[]
  /** From top to bottom. */
  rows: readonly string[]
  /** The index of the column, the index of the row, and the value of each cell. */
  points: readonly (readonly [column: number, row: number, value: number])[]
}

/** Returns the options of a heat map whose cells range between two colours and show their values. */
export function heatOptions(
  { columns, rows, points }: HeatMap,
  tooltip: (column: string, row: string, value: number) => string,
  colors: readonly [string, string],
): EChartsCoreOption {
  const values = points.map(([, , value]) => value)
  const labels = (isNarrow: boolean) => ({
    // On one line, "November 2026" would leave no room for the next month.
    xAxis: {
      axisLabel: {
        lineHeight: 16,
        formatter: (name: string) => (isNarrow ? name.replaceAll(' ', '\n') : name),
      },
    },
    yAxis: { axisLabel: { width: isNarrow ? 80 : 140, overflow: 'truncate' } },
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
      // The cells already show their values.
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
  return { ...baseOption, media: [{ query: NARROW, option: labels(true) }, { option: labels(false) }] }
}
