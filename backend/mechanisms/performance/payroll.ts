import { toDay } from '../../engine/dates'
import type { Row, Rows } from '../../engine/table'
import { inForce } from './in-force'

/** Returns an employee's salary record on a day. Without an end date, it applied until switched off. */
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

/** Returns the current salary record of an employee, or the agreed one if they have not started yet. */
export const payrollOf = (records: Rows, employee_id: unknown) =>
  payrollOn(records, employee_id, toDay(records.now)) ??
  records.where('incentives', { employee_id, active: true }).at(-1)

export function salaryOf({ employee_id }: Row, records: Rows) {
  return payrollOf(records, employee_id)?.monthly_ctc ?? null
}

/** Returns what is paid at the level from which an incentive begins. */
export function baseAmount(records: Rows, detail: Row, monthly: unknown = salaryOf(detail, records)): number {
  const salary = Number(monthly ?? 0)
  const { type_of_policy, percentage, no_of_months, base_amount } = detail
  if (type_of_policy === 'percentage') return (salary * Number(percentage ?? 0)) / 100
  if (type_of_policy === 'no_of_months') return salary * Number(no_of_months ?? 0)
  return Number(base_amount ?? 0)
}
