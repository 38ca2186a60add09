import { dayjs, readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import type { OwnTimes } from './ticket'
import type { Moment } from './ticket-steps'

const MINUTE = `${STORED_DATE} HH:mm`
const textOf = ({ date, time }: Moment) => `${date} ${time}`.slice(0, MINUTE.length)

/**
 * Returns why a time is invalid, or an empty string. It must not be in the future, or before a `start` on the
 * same day. An earlier day is valid, because the start only has the day on which it was entered.
 */
export function momentFault(moment: Moment, start?: Moment | null): string {
  const text = textOf(moment)
  if (text > dayjs().format(MINUTE)) return 'This is in the future'
  return start?.date === moment.date && text < textOf(start)
    ? `Not before ${start.time.slice(0, 5)}, when the work started`
    : ''
}

/**
 * Returns when the user's work began. Only the day of the entry is saved, so a start that would be in the
 * future was on the day before.
 */
export function workStart(own: OwnTimes | null | undefined): Moment | null {
  const day = readTimeStamp(own?.work_from_date)
  const time = own?.work_start_time
  if (!day || !time) return null
  const entered = { date: day.format(STORED_DATE), time: time.slice(0, 5) }
  return momentFault(entered) ? { ...entered, date: day.subtract(1, 'day').format(STORED_DATE) } : entered
}
