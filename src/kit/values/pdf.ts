import type { jsPDF } from 'jspdf'

/** What stands in a document, from above to below. */
export type PdfBlock =
  | { heading: string }
  | { text: string }
  | { facts: readonly (readonly [name: string, value: string])[] }
  | { columns: readonly PdfColumn[]; rows: readonly (readonly string[])[] }

interface PdfColumn {
  text: string
  /** Share of the page's width; 1 unless said otherwise. */
  grow?: number
}

interface PdfPage {
  landscape?: boolean
  /** At the left and at the right, in points. */
  margin?: number
}

const MARGIN = 40
const SIZE = 10
const LINE = 14

/** Writes an A4 document and hands it to the user. The library is loaded with the first one. */
export async function writePdf(
  name: string,
  blocks: readonly PdfBlock[],
  { landscape, margin = MARGIN }: PdfPage = {},
) {
  const { jsPDF } = await import('jspdf')
  const page = new jsPDF({ unit: 'pt', format: 'a4', orientation: landscape ? 'landscape' : 'portrait' })
  const pen = new Pen(page, margin)
  for (const block of blocks) {
    if ('heading' in block) pen.heading(block.heading)
    else if ('text' in block) pen.cells([{ text: block.text }])
    else if ('facts' in block)
      for (const [fact, value] of block.facts)
        pen.cells([
          { text: fact, grow: 1, bold: true },
          { text: value, grow: 3 },
        ])
    else pen.table(block.columns, block.rows)
  }
  page.save(`${name}.pdf`)
}

interface Cell extends PdfColumn {
  bold?: boolean
}

/** Goes down the page, and on to the next one where a line finds no room. */
class Pen {
  private y = MARGIN

  constructor(
    private page: jsPDF,
    private margin: number,
  ) {}

  heading(text: string) {
    this.y += this.y > MARGIN ? LINE : 0
    this.page.setFontSize(14)
    this.line([{ text, bold: true }])
    this.page.setFontSize(SIZE)
    this.y += 4
  }

  table(columns: readonly PdfColumn[], rows: readonly (readonly string[])[]) {
    this.cells(columns.map((column) => ({ ...column, bold: true })))
    for (const row of rows) {
      this.page
        .setDrawColor(220)
        .line(this.margin, this.y - LINE + 2, this.margin + this.width, this.y - LINE + 2)
      this.cells(columns.map(({ grow }, index) => ({ text: row[index] ?? '', grow })))
    }
  }

  cells(cells: readonly Cell[]) {
    this.page.setFontSize(SIZE)
    this.line(cells)
  }

  private get width() {
    return this.page.internal.pageSize.getWidth() - 2 * this.margin
  }

  /** Cells beside each other, each broken into as many lines as it needs. */
  private line(cells: readonly Cell[]) {
    const shares = cells.reduce((sum, { grow = 1 }) => sum + grow, 0)
    const texts = cells.map(({ text, grow = 1 }) => {
      const width = (this.width * grow) / shares
      return { width, lines: this.page.splitTextToSize(text, width - 8) as string[] }
    })
    const height = Math.max(1, ...texts.map(({ lines }) => lines.length)) * LINE
    if (this.y + height > this.page.internal.pageSize.getHeight() - MARGIN) {
      this.page.addPage()
      this.y = MARGIN
    }
    let x = this.margin
    texts.forEach(({ width, lines }, index) => {
      this.page.setFont('helvetica', cells[index]!.bold ? 'bold' : 'normal').text(lines, x, this.y)
      x += width
    })
    this.y += height + 4
  }
}
