import type { EChartsCoreOption } from 'echarts/core'
import { shortAmount } from '../values/amounts'
import { NARROW } from './narrow'
import { LABELLED, plotted, TEXT_ONLY, ZOOM, type Series } from './series-options'

interface ValueAxis {
  title: string
  /** Written behind each of its values. */
  suffix?: string
  /** Stands at the right. */
  opposite?: boolean
  /** A narrow chart leaves it out. */
  wideOnly?: boolean
}

interface AxisSeries extends Series {
  kind: 'column' | 'spline'
  /** The place of its axis among the axes. */
  axis: number
  suffix?: string
}

/** Values of several scales over the same names, each on an axis of its own. */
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
      // Several at one side stand beside each other.
      offset: 88 * axes.slice(0, index).filter((axis) => Boolean(axis.opposite) === Boolean(opposite)).length,
      // The lines of one scale are enough.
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
