import { BarChart, LineChart } from 'echarts/charts'
import { DataZoomComponent, GridComponent, LegendComponent, TooltipComponent } from 'echarts/components'
import { init, use, type EChartsCoreOption } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

// Only the kinds of charts that some page shows.
use([BarChart, LineChart, GridComponent, LegendComponent, TooltipComponent, DataZoomComponent, SVGRenderer])

export function draw(place: HTMLElement, options: EChartsCoreOption) {
  const chart = init(place, null, { renderer: 'svg' })
  chart.setOption(options)
  return chart
}
