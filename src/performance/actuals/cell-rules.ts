import { dayjs } from '@/kit/values/dates'
import { sameId } from '@/kit/values/ids'
import { firstDayOf, type Frequency, type Month } from '../year/appraisal-year'
import type { LoadedActuals, SelfRating } from './actual-record'

const MONTHS_OF: Partial<Record<Frequency, number>> = { Quarterly: 3, HalfYearly: 6, Yearly: 12 }
const isMonthly = (frequency: Frequency) => !(frequency in MONTHS_OF)

/**
 * Whether a month has yet to come, seen from a day. In the year of that day these are the months that begin after it; in
 * other years the same comparisons leave some months open and lock others, unless a year begins in January.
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

/** Results can be entered for a month once it has begun, a month late where they are entered by month. */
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

/** Places of the first and the last month of a rated period, from 1; nothing for a period that no month belongs to. */
function spanOf(flag: string, months: readonly Month[]) {
  const place = months.findIndex(({ monthname }) => monthname === flag) + 1
  if (place) return { first: place, last: place, isMonth: true }
  const [, letter, number] = /^([QH])([1-4])$/.exec(flag) ?? []
  const length = letter === 'Q' ? 3 : 6
  const last = Number(number) * length
  return letter && last <= 12 ? { first: last - length + 1, last, isMonth: false } : null
}

/** Whether the employee has rated a period already: its results are settled then. */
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
    // A half is settled by the quarter that ends with it, not by its first one.
    if (frequency === 'HalfYearly' && !rated.isMonth) return rated.last === last
    return rated.first <= last && rated.last >= first
  })
}

/** Whether a period lies before the employee got the KPI. Only the month of that day counts, not its year. */
export function isNotApplicable(
  { mappping_from }: Pick<LoadedActuals, 'mappping_from'>,
  frequency: Frequency,
  month: Month,
  months: readonly Month[],
): boolean {
  if (!mappping_from) return false
  const given = dayjs(mappping_from).month() + 1
  if (isMonthly(frequency)) return month.mnthid < given
  return months.indexOf(month) < months.findIndex(({ monthno }) => monthno === given)
}
