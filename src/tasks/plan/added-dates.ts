import { today } from '@/kit/values/dates'
import { firstAfter } from '../mytasks/succession/changed-plan'
import { later, type Due } from '../mytasks/succession/steps'
import { isClosed } from '../mytasks/items/stored-work'
import { cameForOnce, type Occurrence } from '../mytasks/items/task-item'
import type { DaysOff } from './days-off'
import type { StoredPlan } from './plan'

/** Days off move work away from the date that stands in its plan. */
const plannedDate = ({ actual_start_date, start_date }: Occurrence) => actual_start_date || start_date

/**
 * The coming dates of a plan that somebody has never had although he is at a later one: they were added since. Closing
 * his open work leads only to the dates after it.
 */
export function addedDates(had: readonly Occurrence[], plan: Partial<StoredPlan>, daysOff: DaysOff): Due[] {
  const dates = plan.start_date ?? []
  const [next] = had
    .filter((row) => !isClosed(row.status) && !cameForOnce(row))
    .map(plannedDate)
    .sort()
  // From a date that has been replaced, work goes on by the new ones.
  if (!next || !dates.includes(next)) return []

  const isHad = (due: Due) =>
    had.some((row) =>
      row.actual_start_date
        ? row.actual_start_date === due.actual_start_date
        : row.start_date === due.start_date,
    )
  return [...new Set(dates)]
    .filter((date) => date >= today() && date < next)
    .flatMap((date) => firstAfter(later(date, -1, 'day'), plan, daysOff) ?? [])
    .filter((due) => !isHad(due))
}
