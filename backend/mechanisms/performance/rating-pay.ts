import type { Records } from '../../engine/records'
import type { Row, Rows } from '../../engine/table'
import { same } from '../../engine/values'
import { lastDay, monthsOfYear } from './appraisal-year'
import { inForce } from './in-force'
import { baseAmount, payrollOn } from './payroll'
import { rounded } from './results'
import { finalRater, monthsOfPeriod, ratingsOf } from './rated-kpis'

type Levels = ReturnType<typeof levelsOf>

/** Returns the type of a period: "Quarterly" for "Q1", "Monthly" for "Apr". */
const typeOf = (flag: unknown) =>
  ({ Q: 'Quarterly', H: 'HalfYearly', Y: 'Yearly' })[/^([QHY])\d$/.exec(String(flag))?.[1] ?? ''] ?? 'Monthly'

/** Returns the last month of a rated period. */
export const closingMonth = (records: Records, entity: unknown, flag: unknown) =>
  monthsOfPeriod(records, entity, typeOf(flag), flag).at(-1)

/**
 * Returns the incentive that an employee earns by the ratings of a period, and what is paid after
 * adjustments.
 * The terms and the salary on the last day of the period count. Returns undefined if there were no terms.
 */
export function earnedByRating(
  records: Records,
  person: Row,
  { policies, levels }: { policies: readonly Row[]; levels: Levels },
  rated: Record<string, unknown>,
  type_of_reports: string,
) {
  const { year_AppDetails, app_flag_AppDetails: appflag } = rated
  const period = { emp_id: person.id, year: String(year_AppDetails), appflag }
  const { entity_id } = person
  const day = lastDay(
    period.year,
    closingMonth(records, entity_id, appflag),
    monthsOfYear(records, entity_id),
  )
  const terms = inForce(policies, day)
  if (!terms) return undefined
  const base = baseAmount(records, terms, payrollOn(records, person.id, day)?.monthly_ctc ?? null)
  const last = finalRater(
    records,
    person,
    ratingsOf(records, rated),
    (key) => rated[`${key}_status_AppDetails`] === 1,
  )
  const final = last ? Number(rated[`${last}_rating`]) : 0
  const pays = (rating: unknown) => (Number(rating) ? levelAmount(terms, base, levels, Number(rating)) : 0)
  return {
    suggested_incentive_amount: pays(rated.suggested_rating),
    app_self_inc_amt: pays(rated.self_rating),
    final_appraisal_rating: final,
    ...adjusted(records, { ...period, type_of_reports }, pays(final)),
  }
}

/** Returns the incentive with its adjustment, if there is one, and the final amount. */
export function adjusted(records: Records, key: object, actual: number) {
  const own = records.where('incentive_report', { ...key, active: true }).at(-1)
  return {
    actual_incentive_amount: actual,
    adjustment: own?.adjustment ?? null,
    adjustment_id: own?.id ?? null,
    final_incentive_amount: rounded(actual + Number(own?.adjustment ?? 0)),
  }
}

/** Returns the rating levels, lowest first, each with the rating where it begins (a range: just above it). */
export const levelsOf = (records: Rows, entity: unknown) =>
  records
    .where('performance_rating', { active: true, entity_id: entity })
    .map((level) => ({
      id: level.id,
      from: Number.parseFloat(String(level.rating)) || 0,
      isRange: String(level.rating).includes('-'),
    }))
    .toSorted((one, other) => one.from - other.from)

/** Returns the incentive for a rating. Between two levels, or on the edge of both, the lower one counts. */
function levelAmount(detail: Row, base: number, levels: Levels, rating: number) {
  const reached = Math.max(
    levels.findLastIndex(({ from, isRange }) => (isRange ? from < rating : from <= rating)),
    0,
  )
  const steps = reached - levels.findIndex(({ id }) => same(id, detail.threshold_performance))
  if (steps < 0) return 0
  const change = Number(detail.change_value ?? 0) * steps
  return rounded(detail.base_target_toggle ? base * (1 + change / 100) : base + change)
}
