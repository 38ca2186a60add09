import type { EChartsCoreOption } from 'echarts/core'
import { shortAmount } from '../values/amounts'
import { NARROW } from './narrow'
import { LABELLED, plotted, TEXT_ONLY, ZOOM, type Series } from './series-options'

interface ValueAxis {
  title: string
  /** Added after each value of the axis. */
  suffix?: string
  /** Whether the axis is on the right. */
  opposite?: boolean
  /** Whether narrow charts leave the axis out. */
  wideOnly?: boolean
}

interface AxisSeries extends Series {
  kind: 'column' | 'spline'
  /** The index of its axis. */
  axis: number
  suffix?: string
}

/** Returns the options of a chart with several value axes, for series with different scales. */
export function axesOptions(
  names: readonly string[],
  axes: readonly ValueAxis[],
  series: readonly AxisSeries[],
): EChartsCoreOption {
  const shown = (isNarrow: boolean) => ({
    yAxis: axes.map(({ wideOnly }) => ({ show: !(isNarrow && wideOnly) })),
  })
  const baseOption = {
    color: ['#1D5FD1', '#B76E00', '#0E7C86'],
    grid: { left: 8, right: 8, top: 40, bottom: 40, ...LABELLED, outerBoundsContain: 'all' },
    legend: { left: 'center', bottom: 0, orient: 'horizontal', icon: 'roundRect' },
    tooltip: { trigger: 'axis', ...TEXT_ONLY },
    xAxis: { type: 'category', data: [...names] },
    yAxis: axes.map(({ title, suffix = '', opposite }, index) => ({
      type: 'value',
      name: title,
      position: opposite ? 'right' : 'left',
      // Axes on the same side are placed side by side.
      offset: 88 * axes.slice(0, index).filter((axis) => Boolean(axis.opposite) === Boolean(opposite)).length,
      // Only the first axis has grid lines.
      splitLine: { show: index === 0 },
      axisLabel: { formatter: (value: number) => `${shortAmount(value)}${suffix}` },
    })),
    dataZoom: ZOOM,
    series: series.map(({ name, values, kind, axis, suffix = '', color }) => ({
      name,
      yAxisIndex: axis,
      data: values.map(plotted),
      tooltip: { valueFormatter: (value: number) => `${shortAmount(value)}${suffix}` },
      ...(kind === 'column'
        ? { type: 'bar', barMaxWidth: 40 }
        : { type: 'line', smooth: true, smoothMonotone: 'x' }),
      ...(color ? { color } : {}),
    })),
  }
  return { ...baseOption, media: [{ query: NARROW, option: shown(true) }, { option: shown(false) }] }
}
