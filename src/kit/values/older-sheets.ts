import { read } from '@e965/xlsx'
import type { SheetValue } from './sheets'

/** Text stays text: "007" keeps its zeros, "05-06-2026" is no American date, and "=1+1" is never worked out. */
const AS_WRITTEN = { raw: true, dense: true, cellDates: true, cellFormula: false, cellHTML: false, sheets: 0 }

const isOldWorkbook = (bytes: Uint8Array) => bytes[0] === 0xd0 && bytes[1] === 0xcf

/** The lines of the first sheet of an old workbook (.xls), or of a file of separated values (.csv). */
export function readOlderLines(content: ArrayBuffer): SheetValue[][] {
  const bytes = new Uint8Array(content)
  const { SheetNames, Sheets } = isOldWorkbook(bytes)
    ? read(bytes, { ...AS_WRITTEN, type: 'array' })
    : read(decoded(bytes), { ...AS_WRITTEN, type: 'string' })
  const lines = Sheets[SheetNames[0]!]?.['!data'] ?? []
  // Lines and cells that hold nothing are missing.
  return Array.from(lines, (line) =>
    Array.from(line ?? [], (cell) => (!cell || cell.t === 'e' ? null : (cell.v ?? null))),
  )
}

/** Excel writes separated values as UTF-8 or in the way of western Windows, and does not say which. */
function decoded(bytes: Uint8Array): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return new TextDecoder('windows-1252').decode(bytes)
  }
}
