import { fullTime } from '@/kit/values/time-of-day'
import type { Due } from './steps'

type Dated = Pick<Due, 'start_date' | 'actual_start_date' | 'actual_monthyear' | 'day_of_the_month'>

/** Returns the day named in the plan. Days off can move two of these to the same date. */
function plannedDay({ actual_start_date, actual_monthyear, day_of_the_month }: Dated) {
  if (actual_start_date) return actual_start_date
  return actual_monthyear && day_of_the_month
    ? `${actual_monthyear}-${String(day_of_the_month).padStart(2, '0')}`
    : null
}

export function isOnSameDay(one: Dated, other: Dated) {
  const [planned, known] = [plannedDay(one), plannedDay(other)]
  return planned && known ? planned === known : one.start_date === other.start_date
}

/** Whether there is only one occurrence a day. A changed time then makes no difference. */
const isOnceADay = ({ occurance, day_of_the_week, day_of_the_month }: Due) =>
  occurance === 'Once' || Boolean(day_of_the_week || day_of_the_month)

/** Whether a row is the given occurrence, even if days off have moved it. */
export const isSameWork = (due: Due, row: Due) =>
  isOnSameDay(due, row) && (isOnceADay(due) || fullTime(due.start_time) === fullTime(row.start_time))
