import { dayjs, storedDate, STORED_DATE } from './dates'
import type { SheetValue } from './sheets'

/**
 * Returns the value of a cell. A date becomes text with the day that the sheet shows: JSON could shift it.
 */
export const plainCell = (cell: SheetValue) => (cell instanceof Date ? dayjs(cell).format(STORED_DATE) : cell)

export const textOf = (cell: SheetValue | undefined) => String(cell ?? '').trim()

/** Returns the day in a cell, which can hold a date or its text; null if it holds anything else. */
export function dayOf(cell: SheetValue | undefined): string | null {
  const text = textOf(plainCell(cell ?? null))
  return dayjs(text, STORED_DATE, true).isValid() ? text : storedDate(text)
}
