import { groupByFirst } from '@/kit/values/groups'
import type { RatingRow } from './report-row'

type Point = Pick<RatingRow, 'employee_id' | 'emp_full_name' | 'year' | 'appflag' | 'final_incentive_amount'>

/** One line for each employee; an amount stands at its own period, and a period without one leaves a gap. */
export function graphSeries(rows: readonly Point[]) {
  const periodOf = ({ year, appflag }: Point) => `${year} - ${appflag}`
  const names = [...new Set(rows.map(periodOf))]
  const series = groupByFirst(rows, ({ employee_id }) => employee_id).map((own) => ({
    name: own[0]!.emp_full_name,
    values: names.map((name) => own.find((row) => periodOf(row) === name)?.final_incentive_amount ?? null),
  }))
  return { names, series }
}
