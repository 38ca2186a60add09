import { dayjs, readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import type { OwnTimes } from './ticket'
import type { Moment } from './ticket-steps'

const MINUTE = `${STORED_DATE} HH:mm`
const textOf = ({ date, time }: Moment) => `${date} ${time}`.slice(0, MINUTE.length)

/** Why a moment cannot be entered; empty when it can. Work is told once it is done, and ends after it has begun. */
export function momentFault(moment: Moment, start?: Moment | null): string {
  const text = textOf(moment)
  if (text > dayjs().format(MINUTE)) return 'This is in the future'
  return start && text < textOf(start) ? `Not before ${start.time.slice(0, 5)}, when the work started` : ''
}

/** When the own work has begun. Work of last night that was told after midnight bears the day on which it was told. */
export function workStart(own: OwnTimes | null): Moment | null {
  const day = readTimeStamp(own?.work_from_date)
  const time = own?.work_start_time
  if (!day || !time) return null
  const told = { date: day.format(STORED_DATE), time: time.slice(0, 5) }
  return momentFault(told) ? { ...told, date: day.subtract(1, 'day').format(STORED_DATE) } : told
}
