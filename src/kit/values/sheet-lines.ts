import { read, type WorkSheet } from '@e965/xlsx'

/** Text stays text: "007" keeps its zeros, "05-06-2026" is no American date, and "=1+1" is never worked out. */
const AS_WRITTEN = { raw: true, dense: true, cellDates: true, cellFormula: false, cellHTML: false }

export type FilledCell = string | number | boolean | Date

/** A row of a sheet that holds anything: its number from 1, and what its filled cells hold by their places from 0. */
export interface SheetLine {
  number: number
  cells: Map<number, FilledCell>
}

export interface FilledSheet {
  name: string
  lines: SheetLine[]
}

/** The filled lines of the first sheets of a workbook, or of a file of separated values (.csv), which is one sheet. */
export function readFilledSheets(content: ArrayBuffer, isWorkbook: boolean, amount: number): FilledSheet[] {
  const bytes = new Uint8Array(content)
  const sheets = Array.from({ length: amount }, (_, place) => place)
  const { SheetNames, Sheets } = isWorkbook
    ? read(bytes, { ...AS_WRITTEN, sheets, type: 'array' })
    : read(decoded(bytes), { ...AS_WRITTEN, sheets, type: 'string' })
  return SheetNames.slice(0, amount).map((name) => ({ name, lines: filledLines(Sheets[name]) }))
}

function filledLines(sheet?: WorkSheet): SheetLine[] {
  const lines: SheetLine[] = []
  // A cell far out leaves gaps, and forEach passes over them.
  sheet?.['!data']?.forEach((line, index) => {
    const cells: SheetLine['cells'] = new Map()
    line?.forEach((cell, place) => {
      if (cell.t !== 'e' && !isBlank(cell.v)) cells.set(place, cell.v!)
    })
    if (cells.size) lines.push({ number: index + 1, cells })
  })
  return lines
}

const isBlank = (value: unknown) =>
  value === undefined || value === null || (typeof value === 'string' && value.trim() === '')

/**
 * Separated values written as UTF-16 begin with a mark that says so. Excel also writes them as UTF-8 or in the way of
 * western Windows, and does not say which.
 */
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
