import { ExplainedError } from '@/kit/requests/save-failure'
import { shownDate } from '@/kit/values/dates'
import type { ActualRow } from './actual-record'

const isSame = (one: unknown, other: unknown) => String(one ?? '') === String(other ?? '')

/**
 * Updates a row with the latest saved actual, and also the entry if the user has not edited it. Returns true
 * if the user and someone else have entered different values.
 */
export function catchUp(row: ActualRow, now: unknown): boolean {
  const isChanged = !isSame(now, row.stored)
  if (isChanged && isSame(row.actual, row.stored)) row.actual = now
  row.stored = now
  return isChanged && !isSame(row.actual, now)
}

/** Throws if saving would replace what others have entered. The next attempt then replaces it. */
export function refuseReplacing(others: readonly ActualRow[]) {
  if (!others.length) return
  const names = others.map(
    ({ kpi, date, period }) => `${kpi.assigned_kpi}, ${date ? shownDate(date) : period}`,
  )
  throw new ExplainedError(
    `Someone else has changed these in the meantime: ${names.join('; ')}. Save again to replace their changes with yours.`,
  )
}
