import { isDated, type StoredPlan } from './plan'

/** One time at which a task is due. Schedule rows and first occurrences are made from it. */
export interface Slot {
  start_time?: string
  end_time?: string
  day_of_the_week?: number
  day_of_the_month?: number
  start_date?: string
  end_date?: string
}

/** Returns all times of a plan, in their saved order. */
export function slotsOf(plan: Partial<StoredPlan>): Slot[] {
  const { frequency = null, occurance } = plan
  const starts = plan.start_time ?? []
  const ends = plan.end_time ?? []
  const window = { start_time: starts[0], end_time: ends[0] }

  if (isDated(frequency)) {
    return (plan.start_date ?? []).map((date, index) => ({
      start_date: date,
      end_date: date,
      start_time: starts[index],
      end_time: ends[index],
    }))
  }
  if (frequency === 'Weekly')
    return (plan.day_of_the_week ?? []).map((day) => ({ ...window, day_of_the_week: day }))
  if (frequency === 'Monthly')
    return (plan.day_of_the_month ?? []).map((day) => ({ ...window, day_of_the_month: day }))
  if (frequency === 'Daily')
    return occurance === 'Once' ? [window] : starts.map((start_time) => ({ start_time }))
  return []
}
