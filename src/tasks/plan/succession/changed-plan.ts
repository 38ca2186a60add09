import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { fullTime } from '@/kit/values/time-of-day'
import { nextWorkingDay, type DaysOff } from '../days-off'
import { isDated, type PlanKind, type StoredPlan } from '../plan'
import { later, type Due, type Step } from './steps'

type Kind = Pick<Due, 'frequency' | 'occurance'>

/** Whether the plan has a different frequency from the open work, because it has been changed since. */
export function hasOtherKind({ frequency, occurance }: Kind, plan: Kind): boolean {
  if (!frequency || !plan.frequency) return false
  if (frequency !== plan.frequency) return true
  return frequency === 'Daily' && Boolean(occurance && plan.occurance) && occurance !== plan.occurance
}

/** Whether a plan's days include one of the given ones. A plan without days counts as including them. */
const holds = (days: readonly (number | string)[] | null | undefined, ...own: unknown[]) =>
  !days?.length || days.some((day) => own.some((one) => String(one) === String(day)))

function isInPlan(due: Due, frequency: PlanKind, plan: Partial<StoredPlan>): boolean {
  if (frequency === 'Weekly') return holds(plan.day_of_the_week, due.day_of_the_week)
  if (frequency === 'Monthly') return holds(plan.day_of_the_month, due.day_of_the_month)
  return holds(plan.start_date, due.start_date, due.actual_start_date)
}

/** Wraps a step. If the current day is no longer in the plan, the first due day after it comes next. */
export const throughPlan =
  (step: Step, frequency: PlanKind, plan: Partial<StoredPlan>, daysOff: DaysOff): Step =>
  (due) =>
    isInPlan(due, frequency, plan) ? step(due) : firstAfter(due.start_date, { ...plan, frequency }, daysOff)

/** Months between two dates of the plans that continue after their last date. */
const PERIODS: Partial<Record<PlanKind, number>> = { Quarterly: 3, 'Half Yearly': 6 }

function firstDated(after: string, dates: readonly string[], months = 0) {
  const place = dates.findIndex((date) => date > after)
  if (place >= 0 || !months) return { place, day: dates[place] }
  let day = dates.at(-1)
  while (day && day <= after) day = later(day, months, 'month')
  return { place: dates.length - 1, day }
}

/**
 * Returns the planned day and its month if a monthly plan is due on a date. Days that a month lacks are due
 * on the first of the next one.
 */
function placeInMonth(date: dayjs.Dayjs, days: StoredPlan['day_of_the_month'] | undefined) {
  const place = (day: number, month: dayjs.Dayjs) => ({
    day_of_the_month: day,
    actual_monthyear: month.format('YYYY-MM'),
  })
  if (holds(days, date.date())) return place(date.date(), date)
  const lastOfMonth = date.subtract(1, 'day')
  // The last of these days, because the others would lead to the same date again.
  const day = Math.max(...(days ?? []).map(Number))
  return date.date() === 1 && day > lastOfMonth.date() ? place(day, lastOfMonth) : undefined
}

/** Returns the first day after a date on which a daily, weekly or monthly plan is due. */
function firstRepeated(after: string, { frequency, day_of_the_week, day_of_the_month }: Partial<StoredPlan>) {
  if (!frequency) return undefined
  // The longest gap is 31 days, such as from 29 January to 1 March.
  const days = Array.from({ length: 31 }, (_, ahead) => dayjs(after).add(ahead + 1, 'day'))
  const isDue = (day: dayjs.Dayjs) => {
    if (frequency === 'Weekly') return holds(day_of_the_week, day.day() + 1)
    return frequency !== 'Monthly' || placeInMonth(day, day_of_the_month)
  }
  return days.find(isDue)?.format(STORED_DATE)
}

/** Returns the first time a plan is due after a date, or null if there is none. */
export function firstAfter(date: string, plan: Partial<StoredPlan>, daysOff: DaysOff): Due | null {
  const { frequency = null, occurance } = plan
  const { place, day } = isDated(frequency)
    ? firstDated(date, plan.start_date ?? [], PERIODS[frequency])
    : { place: 0, day: firstRepeated(date, plan) }
  if (!day) return null

  const start_time = fullTime(plan.start_time?.[place])
  const isSeveral = frequency === 'Daily' && occurance !== 'Once'
  return {
    frequency,
    start_date: nextWorkingDay(day, daysOff),
    start_time,
    end_time: isSeveral ? start_time : fullTime(plan.end_time?.[place]),
    ...(frequency === 'Daily' && { occurance: isSeveral ? 'Multiple' : 'Once' }),
    ...(frequency === 'Weekly' && { day_of_the_week: dayjs(day).day() + 1, actual_start_date: day }),
    ...(frequency === 'Monthly' && placeInMonth(dayjs(day), plan.day_of_the_month)),
    ...(isDated(frequency) && { actual_start_date: day, end_date: day }),
  }
}
