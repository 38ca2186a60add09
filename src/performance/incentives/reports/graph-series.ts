/*
 * Turns rating rows into chart data: one list of period names for the axis, and values for each
 * employee that match this list by position.
 */
import { groupByFirst } from '@/kit/values/groups'
import { periodsOf, type Month } from '../../year/appraisal-year'
import type { RatingRow } from './report-row'

type Point = Pick<RatingRow, 'employee_id' | 'emp_full_name' | 'year' | 'appflag' | 'final_incentive_amount'>

const FREQUENCIES = ['Monthly', 'Quarterly', 'HalfYearly', 'Yearly'] as const

/** Returns a line for each employee, with the periods sorted by their ends. A missing amount leaves a gap. */
export function graphSeries(rows: readonly Point[], months: readonly Month[]) {
  const periods = FREQUENCIES.flatMap((frequency) => periodsOf(frequency, months))
  const ends = new Map(periods.map(({ name, month }) => [name, months.indexOf(month)]))
  // An `appflag` that names no period gets 12 if there are twelve months, one past the last index,
  // so it sorts last within its year.
  const endOf = ({ appflag }: Point) => ends.get(appflag ?? '') ?? months.length
  const periodOf = ({ year, appflag }: Point) => `${year} - ${appflag}`

  const inOrder = rows.toSorted(
    (one, other) => one.year.localeCompare(other.year) || endOf(one) - endOf(other),
  )
  const names = [...new Set(inOrder.map(periodOf))]
  // If an employee has two rows for a period, the first one counts.
  const series = groupByFirst(rows, ({ employee_id }) => employee_id).map((own) => ({
    name: own[0]!.emp_full_name,
    values: names.map((name) => own.find((row) => periodOf(row) === name)?.final_incentive_amount ?? null),
  }))
  return { names, series }
}
