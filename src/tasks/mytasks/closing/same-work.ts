import { fullTime } from '@/kit/values/time-of-day'
import type { Occurrence } from '../../plan/occurrence'
import type { Due } from '../../plan/succession/steps'

type Dated = Pick<Due, 'start_date' | 'actual_start_date' | 'actual_monthyear' | 'day_of_the_month'>

/** The day that the plan names: days off can move two of them onto one. */
function plannedDay({ actual_start_date, actual_monthyear, day_of_the_month }: Dated) {
  if (actual_start_date) return actual_start_date
  return actual_monthyear && day_of_the_month
    ? `${actual_monthyear}-${String(day_of_the_month).padStart(2, '0')}`
    : null
}

function isOnSameDay(one: Dated, other: Dated) {
  const [planned, known] = [plannedDay(one), plannedDay(other)]
  return planned && known ? planned === known : one.start_date === other.start_date
}

/** Of these there is one a day, even if its time has been changed since. */
const isOnceADay = ({ occurance, day_of_the_week, day_of_the_month }: Due) =>
  occurance === 'Once' || Boolean(day_of_the_week || day_of_the_month)

/** Whether a person has got a date of a task already, wherever days off have moved it. */
export const isSameWork = (due: Due, row: Occurrence) =>
  isOnSameDay(due, row) && (isOnceADay(due) || fullTime(due.start_time) === fullTime(row.start_time))
