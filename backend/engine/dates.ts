const two = (value: number) => String(value).padStart(2, '0')

/** "YYYY-MM-DD" in local time. */
export const toDay = (date: Date) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** "YYYY-MM-DD" in UTC, as the client stamps surveys and whoever comes into a branch. */
export const toUtcDay = (date: Date) => date.toISOString().slice(0, 10)

/** "HH:mm:ss" in local time. */
const toTime = (date: Date) => `${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** "YYYY-MM-DD HH:mm:ss" in local time. */
export const toMoment = (date: Date) => `${toDay(date)} ${toTime(date)}`

/** The day of a stored moment where a company is, whose time zone reads "Asia/Kolkata(UTC +05:30)". */
export function toDayIn(timezone: unknown, moment: unknown): string {
  const timeZone = /^[^(]+/.exec(String(timezone ?? ''))?.[0].trim()
  // Sweden writes days as they are stored.
  return new Date(String(moment)).toLocaleDateString('sv-SE', { timeZone })
}

export function addDays(date: Date, days: number): Date {
  const result = new Date(date)
  result.setDate(result.getDate() + days)
  return result
}

/** The same day of a later month, or the last one of a month that is too short; days as they are stored. */
export function addMonths(day: string, count: number): string {
  const [year = 0, month = 1, date = 1] = day.slice(0, 10).split('-').map(Number)
  const last = new Date(year, month + count, 0).getDate()
  return toDay(new Date(year, month - 1 + count, Math.min(date, last)))
}

const daysFrom = (day: string, count: number) => toDay(addDays(new Date(`${day.slice(0, 10)}T12:00`), count))
export const dayBefore = (day: string) => daysFrom(day, -1)
export const dayAfter = (day: string) => daysFrom(day, 1)

/** The last day of the month that begins on a day. */
export const aMonthOn = (day: string) => dayBefore(addMonths(day, 1))

/** The first day of the twelve months that end on a day. */
export const aYearUpTo = (day: string) => addMonths(dayAfter(day), -12)
