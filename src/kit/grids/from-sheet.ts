import { isOpen, pastedText, valueOfText, writeCell, type GridColumn } from './grid-columns'
import type { GridLine } from './grid-lines'

/**
 * Returns the cells that were copied in a spreadsheet. Cells with tabs, line breaks or quotes are in quotes.
 */
export function sheetCells(text: string): string[][] {
  const rows: string[][] = [[]]
  for (const [, quoted, plain, end] of text.matchAll(
    /(?:"((?:[^"]|"")*)"(?=[\t\r\n]|$)|([^\t\r\n]*))(\t|\r?\n|$)/g,
  )) {
    rows.at(-1)!.push(quoted?.replaceAll('""', '"') ?? plain ?? '')
    if (!end) break
    if (end !== '\t') rows.push([])
  }
  // The last line ends with a line break too.
  return rows.length > 1 && rows.at(-1)!.join('') === '' ? rows.slice(0, -1) : rows
}

/** The result of pasting cells: what has changed, and how many values were left out for which reason. */
export interface Filling<Row, Part> {
  changed: GridLine<Row, Part>[]
  fields: Set<string>
  locked: number
  beyond: number
  unread: number
}

/**
 * Pastes cells into a grid, from one cell on to the right and down. Only columns that can be edited are
 * filled. A locked cell keeps its value and skips the pasted one.
 */
export function fillFrom<Row, Part>(
  sheet: readonly string[][],
  lines: readonly GridLine<Row, Part>[],
  columns: readonly GridColumn<Row, Part>[],
  from: { line: GridLine<Row, Part>; column: GridColumn<Row, Part> },
): Filling<Row, Part> {
  const across = columns.slice(columns.indexOf(from.column)).filter(({ entry }) => entry)
  const down = lines.slice(from.line.place).filter(({ span }) => !from.column.spans || span > 0)
  const filling: Filling<Row, Part> = { changed: [], fields: new Set(), locked: 0, beyond: 0, unread: 0 }

  function enter(text: string, line?: GridLine<Row, Part>, column?: GridColumn<Row, Part>) {
    const isValue = text.trim() !== ''
    if (!line || !column) return void (filling.beyond += Number(isValue))
    if (!isOpen(column, line)) return void (filling.locked += Number(isValue))
    const value = valueOfText(column, line, pastedText(column, text))
    if (value === undefined) return void filling.unread++
    writeCell(column, line, value)
    filling.fields.add(column.value)
    if (filling.changed.at(-1) !== line) filling.changed.push(line)
  }
  sheet.forEach((texts, row) => texts.forEach((text, place) => enter(text, down[row], across[place])))
  return filling
}

/** Returns a message that says how many values were left out and why, or an empty string. */
export function misfits({
  locked,
  beyond,
  unread,
}: Pick<Filling<unknown, unknown>, 'locked' | 'beyond' | 'unread'>): string {
  const reasons = [
    [locked, 'for cells that cannot be changed'],
    [beyond, 'beyond the edge of the table'],
    [unread, 'that do not fit their cells'],
  ] as const
  const left = reasons.filter(([count]) => count).map(([count, reason]) => `${count} ${reason}`)
  return left.length ? `Values left out: ${left.join(', ')}` : ''
}
