import { dayjs, storedDate, STORED_DATE } from '@/kit/values/dates'
import type { SheetValue } from '@/kit/values/sheets'

export const textOf = (cell: SheetValue | undefined) => String(cell ?? '').trim()

/** The day of a cell, whether it holds a date or the text of one; null when it holds something else. */
export function dayOf(cell: SheetValue | undefined): string | null {
  if (cell instanceof Date) return dayjs(cell).format(STORED_DATE)
  const text = textOf(cell)
  return dayjs(text, STORED_DATE, true).isValid() ? text : storedDate(text)
}
