import { BarChart, HeatmapChart, LineChart, TreemapChart } from 'echarts/charts'
import {
  DataZoomComponent,
  GridComponent,
  LegendComponent,
  TooltipComponent,
  VisualMapContinuousComponent,
} from 'echarts/components'
import { init, use, type EChartsCoreOption } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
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
  LabelLayout,
  SVGRenderer,
])

/** Draws a chart that fills its place, or has the given size. */
export function draw(
  place: HTMLElement,
  options: EChartsCoreOption,
  size?: { width: number; height: number },
) {
  const chart = init(place, null, { renderer: 'svg', ...size })
  chart.setOption(options)
  return chart
}
