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

/** Returns when a task is due after the occurrence being closed, or null if that was the last one. */
export function nextOccurrence(closed: DueItem, plan: Partial<StoredPlan>, daysOff: DaysOff): Due | null {
  if (hasOtherKind(closed, plan)) return firstAfter(closed.start_date, plan, daysOff)
  const through = (step: Step) => throughPlan(step, closed.frequency!, plan, daysOff)
  switch (closed.frequency) {
    case 'Daily':
      return nextDaily(closed, plan, daysOff)
    case 'Weekly':
      return through(weeklyStep(plan, daysOff))(closed)
    case 'Monthly':
      return through(monthlyStep(plan, daysOff))(closed)
    case 'Quarterly':
      return afterMonths(closed, 3)
    case 'Half Yearly':
      return afterMonths(closed, 6)
    case 'Custom Date':
    case 'Annual': {
      const next = through(datedStep(plan, daysOff))(closed)
      return next && { ...next, end_date: next.actual_start_date }
    }
    default:
      return null
  }
}

function nextDaily(closed: DueItem, plan: Partial<StoredPlan>, daysOff: DaysOff): Due | null {
  const { start_date, start_time } = closed
  // A daily plan and its work may lack this choice. They are then due several times a day.
  const occurance = closed.occurance || plan.occurance || 'Multiple'
  const due = (date: string, times: Pick<Due, 'start_time' | 'end_time'>) => ({
    start_date: nextWorkingDay(date, daysOff),
    ...times,
    occurance,
  })
  if (occurance === 'Once') return due(later(start_date, 1, 'day'), firstTimes(plan))
  if (occurance !== 'Multiple') return null

  const slots = dailySlots(plan)
  const [sameDay] = slotsAfter(slots, start_time)
  const slot = sameDay ?? slots[0]
  if (!slot) return null
  return due(sameDay ? start_date : later(start_date, 1, 'day'), { start_time: slot, end_time: slot })
}

/** Returns the occurrence after the given number of months, even if that is a day off. */
function afterMonths({ start_date, start_time, end_time }: DueItem, months: number): Due {
  const date = later(start_date, months, 'month')
  return { start_date: date, start_time, end_time, actual_start_date: date, end_date: date }
}
