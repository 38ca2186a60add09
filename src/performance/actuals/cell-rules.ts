import { dayjs } from '@/kit/values/dates'
import { sameId } from '@/kit/values/ids'
import { firstDayOf, yearOf, type Frequency, type Month } from '../year/appraisal-year'
import type { LoadedActuals, SelfRating } from './actual-record'

const MONTHS_OF: Partial<Record<Frequency, number>> = { Quarterly: 3, HalfYearly: 6, Yearly: 12 }
const isMonthly = (frequency: Frequency) => !(frequency in MONTHS_OF)

/**
 * Whether a month of `year` is still in the future on `day`. If years do not begin in January, this is exact
 * only for the current year.
 */
function monthLocked(month: Month, months: readonly Month[], year: string, day: Date): boolean {
  const today = dayjs(day).startOf('day')
  const start = dayjs(firstDayOf(month, year, months))
  const isAhead = today.isBefore(start)
  const first = months[0]!.monthno
  if (first === 1) return isAhead
  const current = today.month() + 1
  if (month.monthno >= first) return isAhead && month.monthno >= current
  return today.year() >= start.year() ? month.monthno > current : isAhead && month.monthno <= current
}

/**
 * Whether it is too early to enter the actual of the period that ends with `month`. Monthly actuals open
 * after the end of their month, quarterly and half-yearly ones at the start of their last month. Yearly
 * actuals are always open.
 */
export function isAhead(
  month: Month,
  months: readonly Month[],
  frequency: Frequency,
  year: string,
  today: Date,
): boolean {
  if (frequency === 'Yearly') return false
  const day = isMonthly(frequency) ? dayjs(today).subtract(1, 'month').toDate() : today
  return monthLocked(month, months, year, day)
}

/** Returns the positions (from 1) of the first and last month of a rated period, or null for a whole year. */
function spanOf(flag: string, months: readonly Month[]) {
  const place = months.findIndex(({ monthname }) => monthname === flag) + 1
  if (place) return { first: place, last: place, isMonth: true }
  const [, letter, number] = /^([QH])([1-4])$/.exec(flag) ?? []
  const length = letter === 'Q' ? 3 : 6
  const last = Number(number) * length
  return letter && last <= 12 ? { first: last - length + 1, last, isMonth: false } : null
}

/** Whether the employee's rating of this or an overlapping period locks its actual. */
export function isRated(
  ratings: readonly SelfRating[],
  kpi: Pick<LoadedActuals, 'origin_emp_id' | 'origin_kpi_id'>,
  frequency: Frequency,
  month: Month,
  months: readonly Month[],
): boolean {
  const last = months.indexOf(month) + 1
  const first = last - (MONTHS_OF[frequency] ?? 1) + 1
  return ratings.some(({ emp_id, kpi_id, app_flag }) => {
    if (!sameId(emp_id, kpi.origin_emp_id) || !sameId(kpi_id, kpi.origin_kpi_id)) return false
    if (frequency === 'Yearly') return true
    const rated = spanOf(app_flag, months)
    if (!rated) return false
    // The rating of a quarter locks a half-year only if both end in the same month.
    if (frequency === 'HalfYearly' && !rated.isMonth) return rated.last === last
    return rated.first <= last && rated.last >= first
  })
}

/** Whether the period is before the KPI was assigned. In the same year or earlier, only the months count. */
export function isNotApplicable(
  { mappping_from }: Pick<LoadedActuals, 'mappping_from'>,
  frequency: Frequency,
  month: Month,
  months: readonly Month[],
  year?: string,
): boolean {
  if (!mappping_from || (year && year > yearOf(dayjs(mappping_from).toDate(), months))) return false
  const given = dayjs(mappping_from).month() + 1
  if (isMonthly(frequency)) return month.mnthid < given
  return months.indexOf(month) < months.findIndex(({ monthno }) => monthno === given)
}
