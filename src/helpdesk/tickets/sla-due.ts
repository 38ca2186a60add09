import { dayjs, STORED_DATE, STORED_MOMENT, type Dayjs } from '@/kit/values/dates'
import { timeToSecs, withPadding } from '@/kit/values/time-of-day'
import { spanSeconds, type Span, type StoredService } from '../services/service'

export interface WeekOff {
  /** 1 is Sunday. */
  day_of_the_week: number | string
  day_shift: string | null
  start_time: string | null
  end_time: string | null
}

export interface Holiday {
  from_date: string
  to_date: string
}

export interface DaysOff {
  weekOffs: readonly WeekOff[]
  holidays: readonly Holiday[]
}

type Service = Pick<
  StoredService,
  'sl_response' | 'sl_response_timespan' | 'sl_resolution' | 'sl_resolution_timespan'
>

/**
 * Returns when a response or a solution is due, including the days off until then. Returns undefined if the
 * limit is incomplete, so that the date stays as it is.
 */
function dueDate(
  amount: StoredService['sl_response'],
  unit: Span | null,
  { weekOffs, holidays }: DaysOff,
  now: Dayjs,
): string | undefined {
  const seconds = spanSeconds(amount, unit)
  if (!unit || seconds === null) return undefined
  // Adds calendar days, so that the time of day stays the same when the clocks change.
  const days = unit === 'days' ? Math.trunc(Number(amount)) : 0
  const due = now.add(days, 'day').add(seconds - days * DAY, 'second')
  const off = weekOffAllowance(weekOffs, now, due)
  const extended = due.add(off.days, 'day').add(off.hours, 'hour')
  return extended.add(holidayAllowance(holidays, now, extended), 'day').format(STORED_MOMENT)
}

const HOUR = 3600
const DAY = 24 * HOUR

/** Returns the full days off, and the hours of half days off, between now and the due day. */
function weekOffAllowance(weekOffs: readonly WeekOff[], now: Dayjs, due: Dayjs) {
  const count = due.startOf('day').diff(now.startOf('day'), 'day') + 1
  /** Returns how often a weekday occurs in this period. */
  const times = (weekday: number) => {
    const first = (weekday - now.day() + 7) % 7
    return first < count ? Math.floor((count - 1 - first) / 7) + 1 : 0
  }
  const allowance = { days: 0, hours: 0 }
  for (const { day_of_the_week, day_shift, start_time, end_time } of weekOffs) {
    const days = times(Number(day_of_the_week) - 1)
    if (day_shift === 'FullDay') allowance.days += days
    if (day_shift === 'HalfDay' && start_time && end_time)
      allowance.hours += days * Math.trunc((timeToSecs(end_time) - timeToSecs(start_time)) / HOUR)
  }
  return allowance
}

function holidayAllowance(holidays: readonly Holiday[], now: Dayjs, due: Dayjs): number {
  const [today, dueDay] = [now.format(STORED_DATE), due.format(STORED_DATE)]
  const counts = ({ from_date: from, to_date: to }: Holiday) =>
    from >= today ? from <= dueDay : from !== to && to >= today
  return holidays
    .filter(counts)
    .reduce((days, { from_date, to_date }) => days + dayjs(to_date).diff(dayjs(from_date), 'day') + 1, 0)
}

export interface DueDates {
  /** Null if the service has no such limit, undefined if the date cannot be calculated. */
  response: string | null | undefined
  close: string | null | undefined
}

/** Whether there is a limit. 0 means none. */
const isGiven = (amount: unknown) => Boolean(amount) && amount !== '0'

/**
 * Returns when a ticket should be answered and closed. With `closesByUnit`, a closing date needs only the
 * unit of the limit, not its amount.
 */
export function dueDates(service: Service, daysOff: DaysOff, now = dayjs(), closesByUnit = false): DueDates {
  const { sl_response, sl_response_timespan, sl_resolution, sl_resolution_timespan } = service
  const closes = closesByUnit ? Boolean(sl_resolution_timespan) : isGiven(sl_resolution)
  return {
    response: isGiven(sl_response) ? dueDate(sl_response, sl_response_timespan, daysOff, now) : null,
    close: closes ? dueDate(sl_resolution, sl_resolution_timespan, daysOff, now) : null,
  }
}

/** Returns a duration in hours, minutes and seconds, such as "24:00:00". */
export function slaText(seconds: number | null | undefined): string {
  const span = Number(seconds ?? 0)
  return `${String(Math.trunc(span / HOUR)).padStart(2, '0')}:${withPadding(Math.abs(span) * 1000)}`
}
