import { isOpen, pastedText, valueOfText, writeCell, type GridColumn } from './grid-columns'
import type { GridLine } from './grid-lines'

/** The cells that a spreadsheet program has copied. What holds tabs, breaks or quotes stands in quotes. */
export function sheetCells(text: string): string[][] {
  const rows: string[][] = [[]]
  for (const [, quoted, plain, end] of text.matchAll(
    /(?:"((?:[^"]|"")*)"(?=[\t\r\n]|$)|([^\t\r\n]*))(\t|\r?\n|$)/g,
  )) {
    rows.at(-1)!.push(quoted?.replaceAll('""', '"') ?? plain ?? '')
    if (!end) break
    if (end !== '\t') rows.push([])
  }
  // The last line ends with a break as well.
  return rows.length > 1 && rows.at(-1)!.join('') === '' ? rows.slice(0, -1) : rows
}

/** What became of the cells of a sheet: where they are now, and how many values found no place. */
export interface Filling<Row, Part> {
  changed: GridLine<Row, Part>[]
  fields: Set<string>
  locked: number
  beyond: number
  unread: number
}

/**
 * Lays the cells of a sheet over a grid, from one cell on to the right and down. They fill the columns that are typed
 * into; a locked cell keeps what it holds, and so does the order of the others.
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

/** Tells what has not been taken over, and why; empty when everything was. */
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
  const told = reasons.filter(([count]) => count).map(([count, reason]) => `${count} ${reason}`)
  return told.length ? `Values left out: ${told.join(', ')}` : ''
}
