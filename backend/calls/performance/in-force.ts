import type { Row, Rows } from '../../engine/table'

/**
 * Of somebody's rows that follow one another, the one that applied on a day. A row that has ended keeps its last day;
 * one that is inactive without such a day was taken back.
 */
export const inForce = (rows: readonly Row[], day: string, from = 'effective_from', to = 'effective_to') =>
  rows.findLast(
    (row) =>
      (row.active || row[to]) && String(row[from] ?? '') <= day && (!row[to] || day <= String(row[to])),
  )

/** What somebody earned on a day. What was switched off without a last day has applied until then. */
export function payrollOn(records: Rows, employee_id: unknown, day: string) {
  const own = records.holding('incentives', 'employee_id', employee_id)
  return (
    inForce(own, day, 'from_date', 'to_date') ??
    own.findLast(
      (row) =>
        !row.active && row.off_since && String(row.from_date ?? '') <= day && day < String(row.off_since),
    )
  )
}
