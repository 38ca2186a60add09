import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { fullTime } from '@/kit/values/time-of-day'
import { nextWorkingDay, type DaysOff } from '../days-off'
import type { DailyChoice, PlanKind, StoredPlan } from '../plan'

/** When one occurrence of a task is due, and where it stands in the task's plan. */
export interface Due {
  /** Given when the plan is of another kind than before. */
  frequency?: PlanKind | null
  start_date: string
  start_time: string | null
  end_time: string | null
  occurance?: DailyChoice | null
  day_of_the_week?: number | null
  day_of_the_month?: number | null
  /** The date before days off have moved it. */
  actual_start_date?: string | null
  /** The month to which a monthly occurrence belongs, "YYYY-MM". */
  actual_monthyear?: string | null
  end_date?: string | null
}

/** An occurrence that is being closed. */
export interface DueItem extends Due {
  frequency: PlanKind | null
}

/** From an occurrence to the next one; null at the end of the plan, and where the plan holds nothing. */
export type Step = (due: Due) => Due | null

export const later = (date: string, amount: number, unit: 'day' | 'month') =>
  dayjs(date).add(amount, unit).format(STORED_DATE)

/**
 * The days of a plan as they follow each other, whatever the order in which they were chosen: no day is left out. Each
 * stands there once, as one that came twice would lead back to the first for ever.
 */
const daysOf = (entries: readonly (number | string)[] | null | undefined) =>
  [...new Set((entries ?? []).map(Number))].sort((a, b) => a - b)

const after = <Entry>(entries: readonly Entry[], place: number) => entries[place + 1] ?? entries[0]

/** The first date after the base that falls on a weekday; 1 is Sunday. */
export function getDatesOfWeekDays(weekday: number, base: string): string {
  const days = (weekday - 1 - dayjs(base).day() + 7) % 7
  return later(base, days || 7, 'day')
}

/**
 * The next of the days of a month, and the month to which it belongs. A day that the month lacks falls on the first of
 * the month after it, and still belongs to the shorter one.
 */
export function getDatesOfMonthday(
  days: readonly number[],
  day: number | null | undefined,
  date: string,
  actual_monthyear: string | null | undefined,
): { stdate: string; actmnyear: string } {
  const place = days.indexOf(Number(day))
  const month = dayjs(`${actual_monthyear || date.slice(0, 7)}-01`).add(
    place === days.length - 1 ? 1 : 0,
    'month',
  )
  const next = after(days, place)!
  const stdate = next <= month.daysInMonth() ? month.date(next) : month.add(1, 'month')
  return { stdate: stdate.format(STORED_DATE), actmnyear: month.format('YYYY-MM') }
}

/** The times that hold for every day of a weekly or monthly plan, and of a daily one. */
export const firstTimes = (plan: Partial<StoredPlan>) => ({
  start_time: fullTime(plan.start_time?.[0]),
  end_time: fullTime(plan.end_time?.[0]),
})

export function weeklyStep(plan: Partial<StoredPlan>, daysOff: DaysOff): Step {
  const weekdays = daysOf(plan.day_of_the_week)
  return ({ start_date, actual_start_date, day_of_the_week }) => {
    const weekday = after(weekdays, weekdays.indexOf(Number(day_of_the_week)))
    if (!weekday) return null
    const date = getDatesOfWeekDays(weekday, actual_start_date || start_date)
    return {
      start_date: nextWorkingDay(date, daysOff),
      ...firstTimes(plan),
      day_of_the_week: weekday,
      actual_start_date: date,
    }
  }
}

export function monthlyStep(plan: Partial<StoredPlan>, daysOff: DaysOff): Step {
  const days = daysOf(plan.day_of_the_month)
  return ({ start_date, day_of_the_month, actual_monthyear }) => {
    const day = after(days, days.indexOf(Number(day_of_the_month)))
    if (!day) return null
    const { stdate, actmnyear } = getDatesOfMonthday(days, day_of_the_month, start_date, actual_monthyear)
    return {
      start_date: nextWorkingDay(stdate, daysOff),
      ...firstTimes(plan),
      day_of_the_month: day,
      actual_monthyear: actmnyear,
    }
  }
}

/** Steps through the dates of a plan, which are its whole schedule. */
export function datedStep(plan: Partial<StoredPlan>, daysOff: DaysOff): Step {
  const rows = (plan.start_date ?? []).map((date, index) => ({
    date,
    start_time: fullTime(plan.start_time?.[index]),
    end_time: fullTime(plan.end_time?.[index]),
  }))
  const isRepeated = (row: (typeof rows)[number], index: number) =>
    rows.findIndex(({ date, start_time }) => date === row.date && start_time === row.start_time) < index
  const entries = rows.filter((row, index) => !isRepeated(row, index))

  /** Of several rows on one date, the one with the same time. */
  function placeOf(date: string | null | undefined, time: string | null) {
    const exact = entries.findIndex((row) => row.date === date && row.start_time === fullTime(time))
    return exact < 0 ? entries.findIndex((row) => row.date === date) : exact
  }

  return (due) => {
    const place = placeOf(due.start_date, due.start_time)
    const next = entries[(place < 0 ? placeOf(due.actual_start_date, due.start_time) : place) + 1]
    if (!next) return null
    const { date, ...times } = next
    const start_date = nextWorkingDay(date, daysOff)
    // Days off can move a date onto one that stands earlier in the plan.
    const isSame = start_date === due.start_date && date === due.actual_start_date
    return isSame && times.start_time === fullTime(due.start_time)
      ? null
      : { start_date, ...times, actual_start_date: date }
  }
}

/** Start times of a task that is due several times a day. */
export const dailySlots = ({ start_time }: Partial<StoredPlan>) => [
  ...new Set((start_time ?? []).flatMap((time) => fullTime(time) ?? [])),
]

/** Those that still come on the same day, also after a time that has been taken out of the plan. */
export function slotsAfter(slots: readonly string[], time: string | null): string[] {
  const own = fullTime(time) ?? ''
  return slots.includes(own) ? slots.slice(slots.indexOf(own) + 1) : slots.filter((slot) => slot > own)
}
