import type { EChartsCoreOption, EChartsType } from 'echarts/core'
import { saveFile } from '../values/files'
import { draw } from './chart-library'

/** The minimum width of a chart in a picture, in pixels. Narrower charts leave out axes and names. */
const LEAST_WIDTH = 800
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

/** Draws a chart again, without the tooltip that may be open on the page. */
async function drawn(chart: EChartsType, options: EChartsCoreOption, width: number, height: number) {
  const copy = draw(document.createElement('div'), { ...options, animation: false }, { width, height })
  copy.setOption(viewOf(chart))
  const image = new Image()
  image.src = copy.getDataURL()
  copy.dispose()
  await image.decode()
  return image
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
  const width = Math.max(LEAST_WIDTH, chart.getWidth())
  const height = chart.getHeight()
  const image = await drawn(chart, options, width, height)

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
