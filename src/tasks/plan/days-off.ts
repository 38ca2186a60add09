import { sameId, toIds, type Id } from '@/kit/values/ids'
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
  const isOfBranch = (branches: Id[] | null) => toIds(branches).some((id) => sameId(id, branch))
  const own = <Row>(rows: readonly Row[], branchesOf: (row: Row) => Id[] | null) => {
    const found = rows.filter((row) => isOfBranch(branchesOf(row)))
    return found.length ? found : rows
  }
  return {
    dates: new Set(own(holidays, ({ branch }) => branch).flatMap(datesOf)),
    weekdays: new Set(own(weekOffs, ({ branch_id }) => branch_id).map((row) => Number(row.day_of_the_week))),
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
