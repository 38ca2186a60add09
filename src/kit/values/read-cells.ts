import { dayjs, readTimeStamp, storedDate, STORED_DATE } from './dates'
import type { SheetValue } from './sheets'

/**
 * Returns the value of a cell. A date becomes text with the day that the sheet shows: JSON could shift it.
 */
export const plainCell = (cell: SheetValue) => (cell instanceof Date ? dayjs(cell).format(STORED_DATE) : cell)

export const textOf = (cell: SheetValue | undefined) => String(cell ?? '').trim()

/**
 * Returns the day in a cell, which can hold a date or its text, such as "25/12/2026", "25.12.2026" or
 * "25-Dec-26". Returns null if it holds anything else.
 */
export function dayOf(cell: SheetValue | undefined): string | null {
  const text = textOf(plainCell(cell ?? null))
  const day = text.replace(/[./]/g, '-')
  return storedDate(day) ?? wordedDay(day) ?? readTimeStamp(text)?.format(STORED_DATE) ?? null
}

const WORDED_DAY = /^\d\d?-[a-z]{3}-(\d{4}|\d\d)$/i

/** Reads a day with the name of its month: "01-Apr-2026", "1-APR-26". Spreadsheets write it into CSV files. */
function wordedDay(text: string): string | null {
  if (!WORDED_DAY.test(text)) return null
  const written = text
    .toLowerCase()
    .replace(/^\d-/, '0$&')
    .replace(/[a-z]/, (first) => first.toUpperCase())
  const date = dayjs(written, ['DD-MMM-YYYY', 'DD-MMM-YY'], true)
  return date.isValid() ? date.format(STORED_DATE) : null
}
