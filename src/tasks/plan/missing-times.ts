import { now, today } from '@/kit/values/dates'
import type { DaysOff } from './days-off'
import { isClosed, isHandedOverOnce, type Occurrence } from './occurrence'
import type { StoredPlan } from './plan'
import { firstAfter, hasOtherKind } from './succession/changed-plan'
import { nextOccurrence } from './succession/next-occurrence'
import { isOnSameDay, isSameWork } from './succession/same-work'
import { later, type Due } from './succession/steps'

/** What a person has had of a task or subtask: one occurrence, open or closed. */
export type Had = Due & Pick<Occurrence, 'status' | 'switch_task_flags'>

/** Days off may have moved the work of the last days to today. */
const DAYS_BACK = 7
/** The number of times to look at in plans that never end. No one does that many ahead. */
const MOST_TIMES = 60

/** Returns the current times of a plan in order, including those of the last days. */
export function timesOf(plan: Partial<StoredPlan>, daysOff: DaysOff): Due[] {
  const { frequency = null } = plan
  // A task can be due every hour, and the last days come first.
  const timesADay = plan.start_time?.length ?? 0
  const most = Math.max(MOST_TIMES, 2 * DAYS_BACK * timesADay, plan.start_date?.length ?? 0)
  const times: Due[] = []
  let due = firstAfter(later(today(), -DAYS_BACK, 'day'), plan, daysOff)
  while (due && times.length < most) {
    times.push(due)
    const next = nextOccurrence({ ...due, frequency }, plan, daysOff)
    due = next && { frequency, ...next }
  }
  return times
}

/** Returns the dates of a plan that consists only of dates, or an empty list for plans that repeat. */
const datesOf = ({ frequency, start_date }: Partial<StoredPlan>) =>
  frequency === 'Custom Date' || frequency === 'Annual' ? (start_date ?? []) : []

/** Returns the dates of one plan that another one does not have. */
export const datesOnlyIn = (plan: Partial<StoredPlan>, other: Partial<StoredPlan>) =>
  datesOf(plan).filter((date) => !datesOf(other).includes(date))

/** Returns the dates from today on that one plan has and the other does not. */
export const addedDates = (plan: Partial<StoredPlan>, former: Partial<StoredPlan>) =>
  datesOnlyIn(plan, former).filter((date) => date >= today())

const isOver = ({ start_date, start_time, end_time }: Due, moment: string) =>
  `${start_date} ${end_time ?? start_time ?? '24'}` < moment

/** Returns the date as planned. Days off may have moved the work to a later one. */
const plannedDate = ({ actual_start_date, start_date }: Due) => actual_start_date || start_date

/**
 * Returns the times that a person still has to be given. Without open work of their own, that is the next one
 * that they have not had. Otherwise, closing their work leads to everything after it, but not to earlier dates
 * that are new to them (`added`), nor to earlier times of a new frequency.
 */
export function missingTimes(times: readonly Due[], had: readonly Had[], added: readonly string[]): Due[] {
  const moment = now()
  // Inactivating a user abandons their work. Once they are active again, they need it back.
  const taken = had.filter(({ status }) => status !== 'abandoned')
  // If the time of a row has been changed in the plan, the row stands for its whole day.
  const moved = taken.filter((row) => !times.some((due) => isSameWork(due, row)))
  const missing = times.filter(
    (due) =>
      !isOver(due, moment) &&
      !taken.some((row) => isSameWork(due, row)) &&
      !moved.some((row) => isOnSameDay(due, row)),
  )
  const open = had.filter((row) => !isClosed(row.status) && !isHandedOverOnce(row))
  if (!open.length) return missing.slice(0, 1)
  const [own = ''] = open.map(plannedDate).sort()
  const earlier = missing.filter((due) => plannedDate(due) < own)
  if (added.length) return earlier.filter((due) => added.includes(plannedDate(due)))
  return earlier.slice(0, 1).filter((due) => open.every((row) => hasOtherKind(row, due)))
}
