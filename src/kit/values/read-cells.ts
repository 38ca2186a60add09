import { dayjs, readTimeStamp, storedDate, STORED_DATE } from './dates'
import type { SheetValue } from './sheets'

/**
 * Returns the value of a cell. A date becomes text with the day that the sheet shows: JSON could shift it.
 */
export const plainCell = (cell: SheetValue) => (cell instanceof Date ? dayjs(cell).format(STORED_DATE) : cell)

export const textOf = (cell: SheetValue | undefined) => String(cell ?? '').trim()

/**
 * Returns the day in a cell, which can hold a date or its text, such as "25/12/2026" or "25.12.2026". Returns
 * null if it holds anything else.
 */
export function dayOf(cell: SheetValue | undefined): string | null {
  const text = textOf(plainCell(cell ?? null))
  return storedDate(text.replace(/[./]/g, '-')) ?? readTimeStamp(text)?.format(STORED_DATE) ?? null
}
