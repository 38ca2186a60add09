import { rowsOfBranch } from '@/frame/people/of-branch'
import { session } from '@/frame/session/session'
import type { Id } from '@/kit/values/ids'
import type { DaysOff, Holiday, WeekOff } from './sla-due'

export type BranchHoliday = Holiday & { branch: Id[] | null }
export type BranchWeekOff = WeekOff & { branch_id: Id[] | null }

/** Returns one row for each key. */
const unique = <Row>(rows: readonly Row[], keyOf: (row: Row) => string) => [
  ...new Map(rows.toReversed().map((row) => [keyOf(row), row])).values(),
]

/**
 * Returns the days off of the user's branch. If it has none of its own, those of all branches apply, but each
 * weekday and holiday only once.
 */
export function ownDaysOff(holidays: readonly BranchHoliday[], weekOffs: readonly BranchWeekOff[]): DaysOff {
  const branch = session.text('BRANCH_ID')
  const own = {
    holidays: rowsOfBranch(holidays, branch, (holiday) => holiday.branch),
    weekOffs: rowsOfBranch(weekOffs, branch, (weekOff) => weekOff.branch_id),
  }
  return {
    holidays:
      own.holidays === holidays
        ? unique(holidays, ({ from_date, to_date }) => `${from_date} ${to_date}`)
        : own.holidays,
    weekOffs:
      own.weekOffs === weekOffs ? unique(weekOffs, (one) => String(one.day_of_the_week)) : own.weekOffs,
  }
}
