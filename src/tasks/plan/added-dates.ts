import { today } from '@/kit/values/dates'
import type { DaysOff } from './days-off'
import { cameForOnce, isClosed, type Occurrence } from './occurrence'
import type { StoredPlan } from './plan'
import { firstAfter } from './succession/changed-plan'
import { later, type Due } from './succession/steps'

/** The dates that are all of a plan; other plans lead from each time to all that follow. */
const datesOf = ({ frequency, start_date }: Partial<StoredPlan>) =>
  frequency === 'Custom Date' || frequency === 'Annual' ? [...new Set(start_date)].sort() : []

/** The coming dates that a plan lacked before. Its last one is none of them: nobody can be at a later one yet. */
export function newDates(plan: Partial<StoredPlan>, former: Partial<StoredPlan>): string[] {
  const known = datesOf(former)
  return datesOf(plan)
    .slice(0, -1)
    .filter((date) => date >= today() && !known.includes(date))
}

/** Days off move work away from the date that stands in its plan. */
const plannedDate = ({ actual_start_date, start_date }: Occurrence) => actual_start_date || start_date

/**
 * Those of some new dates of a plan that somebody has not got although he is at a later one: closing his open work leads
 * only to the dates after it.
 */
export function addedDates(
  dates: readonly string[],
  had: readonly Occurrence[],
  plan: Partial<StoredPlan>,
  daysOff: DaysOff,
): Due[] {
  const [next] = had
    .filter((row) => !isClosed(row.status) && !cameForOnce(row))
    .map(plannedDate)
    .sort()
  // From a date that has been replaced, work goes on by the new ones.
  if (!next || !datesOf(plan).includes(next)) return []

  const isHad = (due: Due) =>
    had.some((row) =>
      row.actual_start_date
        ? row.actual_start_date === due.actual_start_date
        : row.start_date === due.start_date,
    )
  return dates
    .filter((date) => date < next)
    .flatMap((date) => firstAfter(later(date, -1, 'day'), plan, daysOff) ?? [])
    .filter((due) => !isHad(due))
}
