import type { EChartsCoreOption } from 'echarts/core'

export interface Series {
  name: string
  /** What is not known is drawn as nothing reached. */
  values: readonly unknown[]
  color?: string
}

export const plotted = (value: unknown) => Math.round((Number.parseFloat(String(value)) || 0) * 100) / 100

/** Names are text: the tooltip draws them itself instead of taking them for markup. */
export const TEXT_ONLY = { renderMode: 'richText' }

/** Two fingers, or the wheel with Ctrl, zoom both ways; anything else goes on scrolling the page. */
const inside = { type: 'inside', zoomOnMouseWheel: 'ctrl', preventDefaultMouseMove: false }
export const ZOOM = [inside, { ...inside, yAxisIndex: 'all' }]

/** The space around a plot begins at the labels of its axes. */
export const LABELLED = { outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' }

const COLOURS = '#1D5FD1 #0E7C86 #B76E00 #C62F3A #6B4FBB #1E8E4E #AD1457 #5D6B7E #00838F #8D6E63'.split(' ')

interface Axes {
  /** The columns of a name stand on top of each other, with their sum above. */
  stacked?: boolean
  /** What the names and the values are. */
  names?: string
  values?: string
  /** Lines can be zoomed into, as columns always can, and have no grid behind them. */
  plain?: boolean
  /** Every point says its value, and the line breaks where there is none. */
  labelled?: boolean
}

/** Values of several kinds over the same names, as columns or as lines. */
export function seriesOptions(
  kind: 'bar' | 'line',
  names: readonly string[],
  series: readonly Series[],
  axes: Axes = {},
): EChartsCoreOption {
  const sums = names.map((_, index) =>
    plotted(series.reduce((sum, { values }) => sum + plotted(values[index]), 0)),
  )
  const title = (name?: string) => (name ? { name, nameLocation: 'middle', nameGap: 32 } : {})
  return {
    color: COLOURS,
    grid: { left: axes.values ? 28 : 8, right: 8, top: axes.names ? 40 : 16, bottom: 32, ...LABELLED },
    // Many names are leafed through: in several lines they would cover the plot.
    legend: { type: 'scroll', ...(axes.names ? { top: 0 } : { bottom: 0 }), icon: 'roundRect' },
    tooltip: { trigger: 'axis', ...TEXT_ONLY },
    xAxis: { type: 'category', data: [...names], ...title(axes.names) },
    yAxis: { type: 'value', splitLine: { show: !axes.plain }, ...title(axes.values) },
    dataZoom: kind === 'bar' || axes.plain ? ZOOM : [],
    series: series.map(({ name, values, color }, place) => ({
      name,
      type: kind,
      barMaxWidth: 40,
      data: values.map((value) => (axes.labelled && value === null ? null : plotted(value))),
      ...(axes.labelled ? { label: { show: true } } : {}),
      ...(color ? { color } : {}),
      ...(axes.stacked ? { stack: 'all' } : {}),
      ...(axes.stacked && place === series.length - 1 ? { label: sumsAbove(sums) } : {}),
    })),
  }
}

const sumsAbove = (sums: readonly number[]) => ({
  show: true,
  position: 'top',
  fontWeight: 'bold',
  color: 'gray',
  formatter: ({ dataIndex }: { dataIndex: number }) => String(sums[dataIndex]),
})
