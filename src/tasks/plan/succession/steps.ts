import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { fullTime } from '@/kit/values/time-of-day'
import { nextWorkingDay, type DaysOff } from '../days-off'
import type { DailyChoice, PlanKind, StoredPlan } from '../plan'

/** When one occurrence of a task is due, and its position in the plan. */
export interface Due {
  /** Included if the frequency may have changed. */
  frequency?: PlanKind | null
  start_date: string
  start_time: string | null
  end_time: string | null
  occurance?: DailyChoice | null
  day_of_the_week?: number | null
  day_of_the_month?: number | null
  /** The planned date, before days off moved it. */
  actual_start_date?: string | null
  /** The month to which a monthly occurrence belongs, as "YYYY-MM". */
  actual_monthyear?: string | null
  end_date?: string | null
}

/** An occurrence that is being closed. */
export interface DueItem extends Due {
  frequency: PlanKind | null
}

/** Returns the occurrence after the given one, or null at the end of the plan or if the plan is empty. */
export type Step = (due: Due) => Due | null

export const later = (date: string, amount: number, unit: 'day' | 'month') =>
  dayjs(date).add(amount, unit).format(STORED_DATE)

/** Returns the days of a plan in order, without duplicates: those would keep leading back to themselves. */
const daysOf = (entries: readonly (number | string)[] | null | undefined) =>
  [...new Set((entries ?? []).map(Number))].sort((a, b) => a - b)

const after = <Entry>(entries: readonly Entry[], place: number) => entries[place + 1] ?? entries[0]

/** Returns the first date after `base` that falls on the weekday (1 is Sunday). */
export function getDatesOfWeekDays(weekday: number, base: string): string {
  const days = (weekday - 1 - dayjs(base).day() + 7) % 7
  return later(base, days || 7, 'day')
}

/**
 * Returns the next date of a monthly plan and the month it belongs to. If that month is too short, the date
 * is the first of the following month.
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

/** Returns the start and end time of a plan that has the same times on all days. */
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

/** Returns the step for a plan that consists only of fixed dates. */
export function datedStep(plan: Partial<StoredPlan>, daysOff: DaysOff): Step {
  const rows = (plan.start_date ?? []).map((date, index) => ({
    date,
    start_time: fullTime(plan.start_time?.[index]),
    end_time: fullTime(plan.end_time?.[index]),
  }))
  const isRepeated = (row: (typeof rows)[number], index: number) =>
    rows.findIndex(({ date, start_time }) => date === row.date && start_time === row.start_time) < index
  const entries = rows.filter((row, index) => !isRepeated(row, index))

  /** Returns the position of a date. Of several rows with this date, the one with the same time is used. */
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
    // Days off can move a date onto one earlier in the plan, which would then be repeated forever.
    const isSame = start_date === due.start_date && date === due.actual_start_date
    return isSame && times.start_time === fullTime(due.start_time)
      ? null
      : { start_date, ...times, actual_start_date: date }
  }
}

/** Returns the start times of a task that is due several times a day. */
export const dailySlots = ({ start_time }: Partial<StoredPlan>) => [
  ...new Set((start_time ?? []).flatMap((time) => fullTime(time) ?? [])),
]

/** Returns the later times of the same day, even if the given time has been removed from the plan. */
export function slotsAfter(slots: readonly string[], time: string | null): string[] {
  const own = fullTime(time) ?? ''
  return slots.includes(own) ? slots.slice(slots.indexOf(own) + 1) : slots.filter((slot) => slot > own)
}
