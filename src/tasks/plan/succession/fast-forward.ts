import { dayjs } from '@/kit/values/dates'
import { nextWorkingDay, type DaysOff } from '../days-off'
import type { StoredPlan } from '../plan'
import { firstAfter, hasOtherKind, throughPlan } from './changed-plan'
import {
  dailySlots,
  datedStep,
  firstTimes,
  later,
  monthlyStep,
  slotsAfter,
  weeklyStep,
  type Due,
  type DueItem,
  type Step,
} from './steps'

export interface DateRange {
  from: string
  to: string
}

/** The occurrences that were missed, and the next one that is still to be done. */
export interface Missed {
  closed: Due[]
  open: Due | null
}

/** Returns what was missed in a date range after an overdue occurrence, or null for work without a plan. */
export function missedSince(
  overdue: DueItem,
  plan: Partial<StoredPlan>,
  range: DateRange,
  daysOff: DaysOff,
): Missed | null {
  // No one has to catch up on what was due before the plan was changed.
  if (hasOtherKind(overdue, plan)) return { closed: [], open: firstAfter(range.to, plan, daysOff) }
  const setDate = ({ start_date, actual_start_date }: Due) => actual_start_date || start_date
  const through = (step: Step) => throughPlan(step, overdue.frequency!, plan, daysOff)
  switch (overdue.frequency) {
    case 'Daily':
      return missedDays(overdue, plan, range, daysOff)
    case 'Weekly':
      return walk(overdue, through(weeklyStep(plan, daysOff)), range, setDate)
    case 'Monthly':
      return walk(overdue, through(monthlyStep(plan, daysOff)), range, ({ start_date }) => start_date)
    case 'Custom Date':
    case 'Annual':
      return walk(overdue, through(datedStep(plan, daysOff)), range, setDate)
    case 'Quarterly':
      return walk(overdue, monthsStep(3, overdue, daysOff), range, setDate)
    case 'Half Yearly':
      return walk(overdue, monthsStep(6, overdue, daysOff), range, setDate)
    default:
      return null
  }
}

const within = (date: string, { from, to }: DateRange) => date >= from && date <= to

/** Collects the occurrences in the range. One that days off have moved past its end is still to be done. */
function walk(overdue: Due, step: Step, range: DateRange, leading: (due: Due) => string): Missed {
  const closed: Due[] = []
  const seen = new Set<string>()
  for (let due = step(overdue); due; due = step(due)) {
    const entry = JSON.stringify(due)
    if (seen.has(entry)) break
    seen.add(entry)
    if (within(due.start_date, range)) closed.push(due)
    if (!within(leading(due), range)) break
  }
  const open = step(closed.at(-1) ?? overdue)
  const isClosed = closed.some((due) => JSON.stringify(due) === JSON.stringify(open))
  return { closed, open: isClosed ? null : open }
}

/** Returns a step that counts the months from the planned date, before days off moved it. */
const monthsStep =
  (months: number, { start_time, end_time }: Due, daysOff: DaysOff): Step =>
  ({ start_date, actual_start_date }) => {
    const date = later(actual_start_date || start_date, months, 'month')
    const moved = nextWorkingDay(date, daysOff)
    return { start_date: moved, end_date: moved, actual_start_date: date, start_time, end_time }
  }

/** Returns the missed occurrences of a daily task. Days off are skipped. */
function missedDays(
  overdue: DueItem,
  plan: Partial<StoredPlan>,
  { from, to }: DateRange,
  daysOff: DaysOff,
): Missed {
  const { occurance } = overdue
  const length = dayjs(to).diff(from, 'day') + 1
  if (length < 1) return { closed: [], open: null }
  const workingDays = Array.from({ length }, (_, index) => later(from, index, 'day')).filter(
    (date) => nextWorkingDay(date, daysOff) === date,
  )
  const nextDay = nextWorkingDay(later(to, 1, 'day'), daysOff)

  if (occurance === 'Once') {
    const on = (start_date: string): Due => ({ start_date, ...firstTimes(plan), occurance })
    return { closed: workingDays.filter((date) => date !== overdue.start_date).map(on), open: on(nextDay) }
  }

  const slots = dailySlots(plan)
  const at = (start_date: string, slot: string): Due => ({
    start_date,
    start_time: slot,
    end_time: slot,
    occurance,
  })
  return {
    closed: workingDays.flatMap((date) =>
      (date === overdue.start_date ? slotsAfter(slots, overdue.start_time) : slots).map((slot) =>
        at(date, slot),
      ),
    ),
    open: slots[0] ? at(nextDay, slots[0]) : null,
  }
}
