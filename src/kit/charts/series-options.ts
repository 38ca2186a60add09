import type { EChartsCoreOption } from 'echarts/core'

export interface Series {
  name: string
  /** What is not known is drawn as nothing reached. */
  values: readonly unknown[]
  color?: string
}

const plotted = (value: unknown) => Math.round((Number.parseFloat(String(value)) || 0) * 100) / 100

/** Values of several kinds over the same names, as columns side by side or as lines. */
export function seriesOptions(
  kind: 'bar' | 'line',
  names: readonly string[],
  series: readonly Series[],
): EChartsCoreOption {
  return {
    color: ['#1D5FD1', '#0E7C86', '#B76E00', '#C62F3A'],
    grid: { left: 8, right: 8, top: 16, bottom: 32, containLabel: true },
    legend: { bottom: 0, icon: 'roundRect' },
    // Names are text: the tooltip draws them itself instead of taking them for markup.
    tooltip: { trigger: 'axis', renderMode: 'richText' },
    xAxis: { type: 'category', data: [...names] },
    yAxis: { type: 'value' },
    dataZoom: kind === 'bar' ? [{ type: 'inside' }, { type: 'inside', yAxisIndex: 0 }] : [],
    series: series.map(({ name, values, color }) => ({
      name,
      type: kind,
      barMaxWidth: 40,
      data: values.map(plotted),
      ...(color ? { color } : {}),
    })),
  }
}
