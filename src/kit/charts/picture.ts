import type { EChartsCoreOption, EChartsType } from 'echarts/core'
import { saveFile } from '../values/files'
import { draw } from './chart-library'
import { widthOfWidest } from './text-width'

/** The minimum width of a chart in a picture, in pixels. Narrower charts leave out axes and names. */
const LEAST_WIDTH = 800
/** The minimum width of a column, so that its name fits below it when rotated. */
const LEAST_COLUMN = 16
/** The minimum distance between two names side by side. */
const GAP = 8
const MARGIN = 16
const LINE = 24
/** How many times larger the picture is than the chart, so that it stays sharp when it is enlarged. */
const SCALE = 3
/** The area of the largest canvas that phones support, in pixels. */
const LARGEST_AREA = 16_000_000

/** Returns the options that restore the user's zoom and choice of series. */
function viewOf(chart: EChartsType): EChartsCoreOption {
  const { legend, dataZoom } = chart.getOption() as Record<string, Record<string, unknown>[] | undefined>
  return {
    legend: legend?.map(({ selected }) => ({ selected })),
    dataZoom: dataZoom?.map(({ start, end }) => ({ start, end })),
  }
}

/**
 * Shows the names of all columns, rotated if they do not fit side by side. On the page, some only appear in
 * tooltips.
 */
function showAllNames(chart: EChartsType, names: readonly string[]) {
  const widest = Math.ceil(widthOfWidest(names, '12px'))
  const [first, second] = [0, 1].map((index) => Number(chart.convertToPixel({ xAxisIndex: 0 }, index)))
  const areRotated = names.length > 1 && widest + GAP > second! - first!
  chart.setOption({ xAxis: { axisLabel: { interval: 0, rotate: areRotated ? 90 : 0 } } })
  if (areRotated) chart.resize({ height: chart.getHeight() + widest })
}

/** Draws a chart again, without the tooltip that may be open on the page. */
async function drawn(chart: EChartsType, options: EChartsCoreOption) {
  const { data: names = [] } = (options.xAxis ?? {}) as { data?: string[] }
  const width = Math.max(LEAST_WIDTH, chart.getWidth(), names.length * LEAST_COLUMN)
  const size = { width, height: chart.getHeight() }
  const copy = draw(document.createElement('div'), { ...options, animation: false }, size)
  copy.setOption(viewOf(chart))
  if (names.length) showAllNames(copy, names)
  const height = copy.getHeight()
  const image = new Image()
  image.src = copy.getDataURL()
  copy.dispose()
  await image.decode()
  return { image, width, height }
}

/** Breaks a title into lines that fit into a width. */
function linesOf(title: string, width: number, paper: OffscreenCanvasRenderingContext2D): string[] {
  const lines = ['']
  for (const word of title.split(' ')) {
    const longer = `${lines.at(-1)} ${word}`.trim()
    if (lines.at(-1) && paper.measureText(longer).width > width) lines.push(word)
    else lines[lines.length - 1] = longer
  }
  return lines
}

/** Lets the user download a chart as a PNG with a title. */
export async function saveChart(
  chart: EChartsType,
  options: EChartsCoreOption,
  title: string,
): Promise<void> {
  const { image, width, height } = await drawn(chart, options)

  const canvas = new OffscreenCanvas(1, 1)
  const paper = canvas.getContext('2d')!
  const font = '600 18px system-ui, sans-serif'
  paper.font = font
  const lines = linesOf(title, width, paper)
  const top = 1.5 * MARGIN + lines.length * LINE

  const [wholeWidth, wholeHeight] = [width + 2 * MARGIN, top + height + MARGIN]
  const scale = Math.min(SCALE, Math.sqrt(LARGEST_AREA / (wholeWidth * wholeHeight)))
  // A new size clears the canvas, together with its font.
  Object.assign(canvas, { width: Math.round(wholeWidth * scale), height: Math.round(wholeHeight * scale) })
  paper.fillStyle = 'white'
  paper.fillRect(0, 0, canvas.width, canvas.height)
  paper.scale(scale, scale)
  paper.fillStyle = '#1A2433'
  paper.font = font
  lines.forEach((line, index) => paper.fillText(line, MARGIN, MARGIN + 18 + index * LINE))
  paper.drawImage(image, MARGIN, top, width, height)
  saveFile(await canvas.convertToBlob(), `${title}.png`)
}
