import { read, type CellObject, type WorkBook, type WorkSheet } from '@e965/xlsx'
import { isUnfilled } from './ids'

/**
 * Text stays text: "007" keeps its zeros, "05-06-2026" is not an American date, and "=1+1" is not calculated.
 */
const AS_WRITTEN = {
  raw: true,
  dense: true,
  cellDates: true,
  cellNF: true,
  cellFormula: false,
  cellHTML: false,
}

export type FilledCell = string | number | boolean | Date

/** A row that is not empty: its number, starting at 1, and its filled cells by index, starting at 0. */
export interface SheetLine {
  number: number
  cells: Map<number, FilledCell>
}

/** Merged cells of one column, with the numbers of their first and last row. */
export interface MergedCells {
  column: number
  first: number
  last: number
}

export interface FilledSheet {
  name: string
  lines: SheetLine[]
  merged: MergedCells[]
}

/** Returns the filled lines of the first sheets in a workbook. A CSV file counts as one sheet. */
export function readFilledSheets(content: ArrayBuffer, isWorkbook: boolean, amount: number): FilledSheet[] {
  const places = Array.from({ length: amount }, (_, place) => place)
  return filledSheets(readBook(content, isWorkbook, places), places)
}

/** Returns the filled lines of the first sheet that is not hidden, or of the first one if all are. */
export function readVisibleSheet(content: ArrayBuffer, isWorkbook: boolean): FilledSheet[] {
  const book = readBook(content, isWorkbook, [0])
  const place = book.Workbook?.Sheets?.findIndex(({ Hidden }) => !Hidden) ?? 0
  return place > 0 ? filledSheets(readBook(content, isWorkbook, [place]), [place]) : filledSheets(book, [0])
}

/** Reads a file, but only the sheets at these positions. */
function readBook(content: ArrayBuffer, isWorkbook: boolean, sheets: number[]) {
  const bytes = new Uint8Array(content)
  return isWorkbook
    ? read(bytes, { ...AS_WRITTEN, sheets, type: 'array' })
    : read(decoded(bytes), { ...AS_WRITTEN, sheets, type: 'string' })
}

const filledSheets = ({ SheetNames, Sheets }: WorkBook, places: readonly number[]): FilledSheet[] =>
  places
    .filter((place) => place < SheetNames.length)
    .map((place) => SheetNames[place]!)
    .map((name) => ({ name, lines: filledLines(Sheets[name]), merged: mergedCells(Sheets[name]) }))

const mergedCells = (sheet?: WorkSheet): MergedCells[] =>
  (sheet?.['!merges'] ?? [])
    .filter(({ s, e }) => s.c === e.c)
    .map(({ s, e }) => ({ column: s.c, first: s.r + 1, last: e.r + 1 }))

function filledLines(sheet?: WorkSheet): SheetLine[] {
  const lines: SheetLine[] = []
  // A cell far away leaves gaps, which `forEach` skips.
  sheet?.['!data']?.forEach((line, index) => {
    const cells: SheetLine['cells'] = new Map()
    line?.forEach((cell, place) => {
      if (cell.t === 'e' || isUnfilled(cell.v)) return
      // Codes such as 0007 may only get their zeros from the format of the cell.
      const hasZeros = cell.t === 'n' && /^0\d+$/.test(cell.w ?? '')
      cells.set(place, hasZeros ? cell.w! : (percentage(cell) ?? cell.v!))
    })
    if (cells.size) lines.push({ number: index + 1, cells })
  })
  return lines
}

/**
 * Returns the text of a percentage, because its cell holds 0.1 for "10%". In exported lists, " %" is only text
 * behind the number, and the cell holds 10.
 */
function percentage({ t, v, z = '' }: CellObject) {
  const hasFormat = String(z)
    .replace(/"[^"]*"|\\./g, '')
    .includes('%')
  // Rounded because 0.07 * 100 is 7.000000000000001.
  return t === 'n' && hasFormat ? `${Number((Number(v) * 100).toPrecision(15))}%` : undefined
}

/** CSV files in UTF-16 begin with a mark. Excel also writes UTF-8 or Windows-1252, without saying which. */
function decoded(bytes: Uint8Array): string {
  const [first, second] = bytes
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1252').decode(bytes)
  }
}
