import { BarChart, HeatmapChart, LineChart, TreemapChart } from 'echarts/charts'
import {
  DataZoomComponent,
  GridComponent,
  LegendComponent,
  TooltipComponent,
  VisualMapContinuousComponent,
} from 'echarts/components'
import { init, use, type EChartsCoreOption } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

// Only the chart types that the pages use, to keep the download small.
use([
  BarChart,
  LineChart,
  HeatmapChart,
  TreemapChart,
  GridComponent,
  LegendComponent,
  TooltipComponent,
  DataZoomComponent,
  VisualMapContinuousComponent,
  SVGRenderer,
])

export function draw(place: HTMLElement, options: EChartsCoreOption) {
  const chart = init(place, null, { renderer: 'svg' })
  chart.setOption(options)
  return chart
}
