import type { Rows } from '../engine/schema'
import type { Row } from '../engine/store'

/**
 * Of somebody's rows that follow one another, the one that applied on a day. A row that has ended keeps its last day;
 * one that is inactive without such a day was taken back.
 */
export const inForce = (rows: readonly Row[], day: string, from = 'effective_from', to = 'effective_to') =>
  rows.findLast(
    (row) =>
      (row.active || row[to]) && String(row[from] ?? '') <= day && (!row[to] || day <= String(row[to])),
  )

/** What somebody earned on a day. */
export const payrollOn = (records: Rows, employee_id: unknown, day: string) =>
  inForce(records.holding('incentives', 'employee_id', employee_id), day, 'from_date', 'to_date')
