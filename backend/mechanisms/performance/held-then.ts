import { toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'

/**
 * Returns the rows of an employee that applied on the last day of a period. Those of today apply if that day is
 * still to come, or if there were none yet.
 */
function heldOn(
  records: Records,
  rows: readonly Row[],
  day: string,
  isCurrent: (row: Row) => boolean,
): Row[] {
  const applied = (row: Row) =>
    String(row.effective_from ?? '') <= day &&
    (isCurrent(row) || (row.effective_to && day <= String(row.effective_to)))
  const then = day < toDay(records.now) ? rows.filter(applied) : []
  return then.length ? then : rows.filter(isCurrent)
}

/** Returns those of an employee's KPIs that applied on a day. */
export const kpisOn = (records: Records, own: readonly Row[], day: string) =>
  heldOn(records, own, day, ({ checked }) => Boolean(checked))

/** Returns the weightages of an employee that applied on a day. */
export const weightagesOn = (records: Records, employee_id: unknown, day: string) =>
  heldOn(
    records,
    records.holding('set_weightages', 'employee_id', employee_id),
    day,
    ({ active, replaced }) => Boolean(active) && !replaced,
  )
