import { today } from '@/kit/values/dates'
import type { DaysOff } from './days-off'
import { isHandedOverOnce, isClosed, type Occurrence } from './occurrence'
import type { StoredPlan } from './plan'
import { firstAfter } from './succession/changed-plan'
import { later, type Due } from './succession/steps'

/** Returns the sorted dates of a plan that consists only of dates, or an empty list for plans that repeat. */
const datesOf = ({ frequency, start_date }: Partial<StoredPlan>) =>
  frequency === 'Custom Date' || frequency === 'Annual' ? [...new Set(start_date)].sort() : []

/** Returns the dates added to a plan, from today on. The last date is left out: no one can be past it yet. */
export function newDates(plan: Partial<StoredPlan>, former: Partial<StoredPlan>): string[] {
  const known = datesOf(former)
  return datesOf(plan)
    .slice(0, -1)
    .filter((date) => date >= today() && !known.includes(date))
}

/** Returns the date as planned. Days off may have moved the work to a later one. */
const plannedDate = ({ actual_start_date, start_date }: Occurrence) => actual_start_date || start_date

/** Returns the new dates that a person would miss: closing their open work leads only to later ones. */
export function addedDates(
  dates: readonly string[],
  had: readonly Occurrence[],
  plan: Partial<StoredPlan>,
  daysOff: DaysOff,
): Due[] {
  const [next] = had
    .filter((row) => !isClosed(row.status) && !isHandedOverOnce(row))
    .map(plannedDate)
    .sort()
  // If the date of the open work has been replaced, closing that work continues with the new dates.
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
