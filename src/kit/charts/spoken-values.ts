import type { EChartsCoreOption } from 'echarts/core'

/** The options of a column or line chart, as `seriesOptions` and `axesOptions` return them. */
interface Plot {
  xAxis: { data: readonly string[] }
  series: readonly {
    type: string
    name: string
    data: readonly (number | null)[]
    tooltip?: { valueFormatter: (value: number) => string }
  }[]
}

/**
 * Returns the values of a column or line chart as text, such as "May: Sales 12, Returns 3". Returns nothing for other
 * kinds of charts.
 */
export function spokenValues(options: EChartsCoreOption): string[] {
  const { xAxis, series } = options as unknown as Plot
  if (!series.every(({ type }) => type === 'bar' || type === 'line')) return []
  return xAxis.data.map((place, index) => {
    const values = series.flatMap(({ name, data, tooltip }) => {
      const value = data[index]
      return value == null ? [] : `${name} ${tooltip ? tooltip.valueFormatter(value) : value}`
    })
    return `${place}: ${values.join(', ') || 'no values'}`
  })
}
