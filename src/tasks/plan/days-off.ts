import { rowsOfBranch } from '@/frame/people/of-branch'
import type { Id } from '@/kit/values/ids'
import { dayjs, readTimeStamp, STORED_DATE } from '@/kit/values/dates'

export interface Holiday {
  from_date: string
  /** The last day of the holiday, inclusive. */
  to_date: string
  branch: Id[] | null
}

export interface WeekOff {
  branch_id: Id[] | null
  /** 1 is Sunday, 7 is Saturday. A half day off counts as a full one. */
  day_of_the_week: number | string
}

/** The days on which a branch does not work. */
export interface DaysOff {
  dates: ReadonlySet<string>
  weekdays: ReadonlySet<number>
}

/** A calendar without days off. */
export const noDaysOff: DaysOff = { dates: new Set(), weekdays: new Set() }

const DAYS_OF_A_YEAR = 366

/**
 * Returns the days off of a branch. If no holiday names the branch, all holidays apply. The same rule applies
 * to weekly days off.
 */
export function daysOffOf(
  branch: Id | null,
  holidays: readonly Holiday[],
  weekOffs: readonly WeekOff[],
): DaysOff {
  const ownWeekOffs = rowsOfBranch(weekOffs, branch, ({ branch_id }) => branch_id)
  return {
    dates: new Set(rowsOfBranch(holidays, branch, (holiday) => holiday.branch).flatMap(datesOf)),
    weekdays: new Set(ownWeekOffs.map(({ day_of_the_week }) => Number(day_of_the_week))),
  }
}

function datesOf({ from_date, to_date }: Holiday): string[] {
  const first = readTimeStamp(from_date)?.startOf('day')
  if (!first) return []
  const length = readTimeStamp(to_date)?.startOf('day').diff(first, 'day') ?? 0
  return Array.from({ length: Math.min(Math.max(length, 0), DAYS_OF_A_YEAR) + 1 }, (_, index) =>
    first.add(index, 'day').format(STORED_DATE),
  )
}

/** Returns the date, or the next working day if it is a day off. If a year has none, returns the date. */
export function nextWorkingDay(date: string, { dates, weekdays }: DaysOff): string {
  let day = dayjs(date)
  for (let step = 0; step < DAYS_OF_A_YEAR; step++) {
    if (!dates.has(day.format(STORED_DATE)) && !weekdays.has(day.day() + 1)) return day.format(STORED_DATE)
    day = day.add(1, 'day')
  }
  return date
}
