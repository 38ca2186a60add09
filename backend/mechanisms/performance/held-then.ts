import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'

/**
 * Returns the rows of an employee that apply on the last day of a period, even if that day is still to come. If
 * there are none, returns the current ones. Rows that have ended give way to a current one with the same KPI.
 */
function heldOn(rows: readonly Row[], day: string, isCurrent: (row: Row) => boolean): Row[] {
  const then = rows.filter(
    (row) =>
      String(row.effective_from ?? '') <= day &&
      (isCurrent(row) || (row.effective_to && day <= String(row.effective_to))),
  )
  if (!then.length) return rows.filter(isCurrent)
  const current = new Set(then.filter(isCurrent).map(({ kpi_id }) => kpi_id))
  return then.filter((row) => isCurrent(row) || !current.has(row.kpi_id))
}

/** Returns those of an employee's KPIs that applied on a day. */
export const kpisOn = (own: readonly Row[], day: string) =>
  heldOn(own, day, ({ checked }) => Boolean(checked))

/** Returns the weightages of an employee that applied on a day. */
export const weightagesOn = (records: Records, employee_id: unknown, day: string) =>
  heldOn(
    records.holding('set_weightages', 'employee_id', employee_id),
    day,
    ({ active, replaced }) => Boolean(active) && !replaced,
  )
