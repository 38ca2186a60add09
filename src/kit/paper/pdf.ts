import type { Content, CustomTableLayout, TableCell, TDocumentDefinitions } from 'pdfmake/interfaces'
import { global_push_toast } from '../messages/toast'
import { logFailure } from '../requests/log'
import { saveFile } from '../values/files'
import { bodyRows, headRows, type PaperBlock, type PaperTable, type PlacedRow } from './blocks'
import { columnShares } from './column-shares'
import { fontFiles, stretches, type FontName } from './fonts'

export interface PdfPage {
  landscape?: boolean
  /**
   * Margins in points, for paper with a printed header and footer. `sides` are the left and the right one.
   */
  sides?: number
  above?: number
  below?: number
}

const INK = '#1a2433'
const FAINT = '#5b6472'
const LINE = '#cfd5dd'
const SIZE = 9
/** The width and the height of an A4 page, in points. */
const SHORT = 595
const LONG = 842
const NOTHING = { text: '', font: 'latin' } as const
const SIDES = { start: 'left', center: 'center', end: 'right' } as const

/**
 * Returns an A4 document. Loads the PDF library with the first document, and only the fonts that are needed.
 */
export async function makePdf(
  blocks: readonly PaperBlock[],
  { landscape, sides = 40, above = 40, below }: PdfPage = {},
): Promise<Blob> {
  const { default: pdfmake } = await import('pdfmake/build/pdfmake')
  const used = new Set<FontName>(['latin'])
  const inFonts: Letters = (text) => {
    const [first = NOTHING, ...others] = stretches(text)
    for (const { font } of [first, ...others]) used.add(font)
    if (first.font === 'latin') return [first, ...others]
    // An empty Latin string aligns other scripts with the cells beside them. It comes after the first word:
    // at the start, it would push down a word that is too long for its cell.
    const word = /^\S*\s*/.exec(first.text)![0]
    return [{ ...first, text: word }, NOTHING, { ...first, text: first.text.slice(word.length) }, ...others]
  }
  // If the paper has a printed footer, the page number is above it.
  const foot = below === undefined ? { room: 48, gap: 20 } : { room: below + 20, gap: 6 }
  const room = ((landscape ? LONG : SHORT) - 2 * sides) / SIZE
  const definition: TDocumentDefinitions = {
    pageSize: 'A4',
    pageOrientation: landscape ? 'landscape' : 'portrait',
    pageMargins: [sides, above, sides, foot.room],
    defaultStyle: { font: 'latin', fontSize: SIZE, color: INK },
    content: blocks.map((block) => drawn(block, inFonts, room)),
    footer: (page, pages) => ({
      text: `Page ${page} of ${pages}`,
      alignment: 'right',
      fontSize: 8,
      color: FAINT,
      margin: [sides, foot.gap, sides, 0],
    }),
    // A heading is never the last thing on a page.
    pageBreakBefore: ({ headlineLevel }, { getFollowingNodesOnPage }) =>
      headlineLevel === 1 && getFollowingNodesOnPage().length === 0,
  }
  pdfmake.setFonts(fontFiles(used))
  const content = await pdfmake.createPdf(definition).getBuffer()
  return new Blob([new Uint8Array(content)], { type: 'application/pdf' })
}

/** Downloads the blocks as the document "<name>.pdf", or shows a message if it cannot be created. */
export async function writePdf(name: string, ...document: Parameters<typeof makePdf>): Promise<void> {
  try {
    saveFile(await makePdf(...document), `${name}.pdf`)
  } catch (error) {
    logFailure('PDF', error)
    const again = { name: 'Try again', run: () => void writePdf(name, ...document) }
    global_push_toast('error', `"${name}.pdf" could not be created.`, again)
  }
}

type Letters = (text: string) => { text: string; font: FontName }[]

function drawn(block: PaperBlock, letters: Letters, room: number): Content {
  if ('heading' in block) {
    return { text: letters(block.heading), bold: true, fontSize: 13, headlineLevel: 1, margin: [0, 8, 0, 6] }
  }
  if ('text' in block) {
    const { text, strong, align = 'start' } = block
    return { text: letters(text), bold: strong, alignment: SIDES[align], margin: [0, 0, 0, 6] }
  }
  if ('facts' in block) {
    const body = block.facts.map(([name, value]): TableCell[] => [
      { text: letters(name), color: FAINT },
      { text: letters(value) },
    ])
    if (!body.length) return []
    return { table: { widths: ['25%', '75%'], body }, layout: bare, margin: [0, 0, 0, 8] }
  }
  if ('columns' in block) return { stack: [table(block, letters, room)], unbreakable: block.whole }
  if ('together' in block)
    return { stack: block.together.map((inner) => drawn(inner, letters, room)), unbreakable: true }
  if ('picture' in block) {
    const { picture, width, align = 'start' } = block
    return { image: picture, width, alignment: SIDES[align], margin: [0, 0, 0, 6] }
  }
  const [first, second] = block.grow ?? [1, 1]
  const share = (100 * first) / (first + second)
  const shares = [share, 100 - share]
  const halves = block.halves.map((half, side) => ({
    stack: half.map((inner) => drawn(inner, letters, (room * shares[side]!) / 100)),
  }))
  return {
    table: { widths: shares.map((one) => `${one}%`), body: [halves] },
    layout: block.framed ? framed : bare,
    margin: [0, 0, 0, 8],
  }
}

function table(block: PaperTable, letters: Letters, room: number): Content {
  const { shares, size } = columnShares(block, room)
  const head = headRows(block.columns)
  const cells = (row: PlacedRow, isHead: boolean) =>
    row.map((cell): TableCell => {
      if (!cell) return {}
      const look = isHead
        ? { bold: true, fontSize: 8 * size, color: FAINT }
        : { bold: cell.strong, fontSize: SIZE * size }
      return {
        text: letters(cell.text),
        alignment: SIDES[cell.align],
        ...look,
        colSpan: cell.columns,
        rowSpan: cell.rows,
      }
    })
  return {
    table: {
      headerRows: head.length,
      keepWithHeaderRows: 1,
      dontBreakRows: true,
      widths: shares.map((share) => `${share}%`),
      body: [...head.map((row) => cells(row, true)), ...bodyRows(block).map((row) => cells(row, false))],
    },
    layout: block.framed ? framed : ruled,
    margin: [0, 0, 0, 10],
  }
}

const padding = { paddingTop: () => 3, paddingBottom: () => 3, paddingLeft: () => 4, paddingRight: () => 4 }
const thin = { hLineColor: () => LINE, vLineColor: () => LINE }

/** Lines around every cell. */
const framed: CustomTableLayout = {
  ...padding,
  hLineWidth: () => 0.5,
  vLineWidth: () => 0.5,
  hLineColor: () => FAINT,
  vLineColor: () => FAINT,
}
/** A line below every row. */
const ruled: CustomTableLayout = {
  ...padding,
  ...thin,
  vLineWidth: () => 0,
  hLineWidth: (line) => (line === 0 ? 0 : 0.5),
}
const bare: CustomTableLayout = {
  hLineWidth: () => 0,
  vLineWidth: () => 0,
  paddingTop: () => 1,
  paddingBottom: () => 2,
  paddingLeft: (column) => (column ? 8 : 0),
  paddingRight: () => 0,
}
