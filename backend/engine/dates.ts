const two = (value: number) => String(value).padStart(2, '0')

/** Returns the local date as "YYYY-MM-DD". */
export const toDay = (date: Date) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** Returns the UTC date as "YYYY-MM-DD", as used by surveys and walk-ins. */
export const toUtcDay = (date: Date) => date.toISOString().slice(0, 10)

/** Returns the local time as "HH:mm:ss". */
const toTime = (date: Date) => `${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** Returns the local date and time as "YYYY-MM-DD HH:mm:ss". */
export const toMoment = (date: Date) => `${toDay(date)} ${toTime(date)}`

/** Returns the date of a stored timestamp in a company's time zone, such as "Asia/Kolkata(UTC +05:30)". */
export function toDayIn(timezone: unknown, moment: unknown): string {
  const timeZone = /^[^(]+/.exec(String(timezone ?? ''))?.[0].trim()
  // The Swedish locale writes dates as YYYY-MM-DD.
  return new Date(String(moment)).toLocaleDateString('sv-SE', { timeZone })
}

export function addDays(date: Date, days: number): Date {
  const result = new Date(date)
  result.setDate(result.getDate() + days)
  return result
}

/** Adds months to a "YYYY-MM-DD" date. If the new month is too short, returns its last day. */
export function addMonths(day: string, count: number): string {
  const [year = 0, month = 1, date = 1] = day.slice(0, 10).split('-').map(Number)
  const last = new Date(year, month + count, 0).getDate()
  return toDay(new Date(year, month - 1 + count, Math.min(date, last)))
}

const daysFrom = (day: string, count: number) => toDay(addDays(new Date(`${day.slice(0, 10)}T12:00`), count))
export const dayBefore = (day: string) => daysFrom(day, -1)
export const dayAfter = (day: string) => daysFrom(day, 1)

/** Returns the last day of the month-long period that begins on `day`. */
export const endOfMonthFrom = (day: string) => dayBefore(addMonths(day, 1))

/** Returns the first day of the twelve months that end on `day`. */
export const startOfYearTo = (day: string) => addMonths(dayAfter(day), -12)
