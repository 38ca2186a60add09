import type { EChartsCoreOption } from 'echarts/core'

export interface Series {
  name: string
  /** Values that are not numbers are drawn as 0; null leaves a gap if the chart is `labelled`. */
  values: readonly unknown[]
  color?: string
}

export const plotted = (value: unknown) => Math.round((Number.parseFloat(String(value)) || 0) * 100) / 100

/** Draws tooltips as plain text, so that names are never interpreted as HTML. */
export const TEXT_ONLY = { renderMode: 'richText' }

/** Pinching, or Ctrl with the mouse wheel, zooms in both directions. Otherwise the page scrolls as usual. */
const inside = {
  type: 'inside',
  zoomOnMouseWheel: 'ctrl',
  preventDefaultMouseMove: false,
  // By default, points out of view are removed, and tooltips show the nearest other month.
  filterMode: 'none',
}
export const ZOOM = [inside, { ...inside, yAxisIndex: 'all' }]

/** Measures the margins of a plot from its axis labels. */
export const LABELLED = { outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' }

const COLOURS = '#1D5FD1 #0E7C86 #B76E00 #C62F3A #6B4FBB #1E8E4E #AD1457 #5D6B7E #7A7A00 #8D6E63'.split(' ')

interface Axes {
  /** The titles of the two axes. */
  names?: string
  values?: string
  /** Hides the grid lines, and lets the user zoom a line chart. Column charts can always be zoomed. */
  plain?: boolean
  /** Shows the value of every point, and leaves a gap if it is null. */
  labelled?: boolean
}

/** Returns the options of a chart with one or more series of values over the same names. */
export function seriesOptions(
  kind: 'bar' | 'line',
  names: readonly string[],
  series: readonly Series[],
  axes: Axes = {},
): EChartsCoreOption {
  const title = (name?: string) => (name ? { name, nameLocation: 'middle', nameGap: 32 } : {})
  return {
    color: COLOURS,
    grid: { left: axes.values ? 28 : 8, right: 8, top: axes.names ? 40 : 16, bottom: 32, ...LABELLED },
    // A legend with many names scrolls: on several lines it would cover the plot.
    legend: { type: 'scroll', ...(axes.names ? { top: 0 } : { bottom: 0 }), icon: 'roundRect' },
    tooltip: { trigger: 'axis', ...TEXT_ONLY },
    xAxis: { type: 'category', data: [...names], ...title(axes.names) },
    yAxis: { type: 'value', splitLine: { show: !axes.plain }, ...title(axes.values) },
    dataZoom: kind === 'bar' || axes.plain ? ZOOM : [],
    series: series.map(({ name, values, color }) => ({
      name,
      type: kind,
      barMaxWidth: 40,
      data: values.map((value) => (axes.labelled && value === null ? null : plotted(value))),
      ...(axes.labelled ? { label: { show: true } } : {}),
      ...(color ? { color } : {}),
    })),
  }
}
