import { TellingError } from '@/kit/requests/save-failure'
import { shownDate } from '@/kit/values/dates'
import type { ActualRow } from './actual-record'

const isSame = (one: unknown, other: unknown) => String(one ?? '') === String(other ?? '')

/**
 * Tells a row what is stored by now. What was left alone here stays as others have entered it; where both have entered
 * something else the answer is yes.
 */
export function catchUp(row: ActualRow, now: unknown): boolean {
  const isChanged = !isSame(now, row.stored)
  if (isChanged && isSame(row.actual, row.stored)) row.actual = now
  row.stored = now
  return isChanged && !isSame(row.actual, now)
}

/** Refuses a save, once, that would replace what others have entered since the rows were read. */
export function refuseReplacing(others: readonly ActualRow[]) {
  if (!others.length) return
  const names = others.map(
    ({ kpi, date, period }) => `${kpi.assigned_kpi}, ${date ? shownDate(date) : period}`,
  )
  throw new TellingError(
    `Someone else has changed these in the meantime: ${names.join('; ')}. Save again to replace their changes with yours.`,
  )
}
