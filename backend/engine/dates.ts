const two = (value: number) => String(value).padStart(2, '0')

/** "YYYY-MM-DD" in local time. */
export const toDay = (date: Date) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** "HH:mm:ss" in local time. */
const toTime = (date: Date) => `${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** "YYYY-MM-DD HH:mm:ss" in local time. */
export const toMoment = (date: Date) => `${toDay(date)} ${toTime(date)}`

export function addDays(date: Date, days: number): Date {
  const result = new Date(date)
  result.setDate(result.getDate() + days)
  return result
}
