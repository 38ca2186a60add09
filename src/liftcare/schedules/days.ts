// Calculations with saved days ("YYYY-MM-DD", which sort as text). A contract has thousands of
// instalments, so this avoids a slower date library.

const partsOf = (day: string) => [+day.slice(0, 4), +day.slice(5, 7) - 1, +day.slice(8, 10)] as const

const two = (figure: number) => String(figure).padStart(2, '0')

/** Builds a day. Months and dates out of range carry over, as in `Date.UTC`. */
function dayFrom(year: number, month: number, date: number): string {
  const day = new Date(Date.UTC(year, month, date))
  return `${day.getUTCFullYear()}-${two(day.getUTCMonth() + 1)}-${two(day.getUTCDate())}`
}

export function addDays(day: string, count: number): string {
  const [year, month, date] = partsOf(day)
  return dayFrom(year, month, date + count)
}

export const daysBetween = (from: string, to: string) => (Date.parse(to) - Date.parse(from)) / 86_400_000

const daysIn = (year: number, month: number) => new Date(Date.UTC(year, month + 1, 0)).getUTCDate()

/** Returns the same day of another month, or its last day if that month is too short. */
export function addMonths(day: string, count: number): string {
  const [year, month, date] = partsOf(day)
  return dayFrom(year, month + count, Math.min(date, daysIn(year, month + count)))
}

/** Returns the number of complete months between two days. */
export function wholeMonths(from: string, to: string): number {
  const [[year, month], [lastYear, lastMonth]] = [partsOf(from), partsOf(to)]
  const months = (lastYear - year) * 12 + lastMonth - month
  return addMonths(from, months) > to ? months - 1 : months
}

export const firstOfMonth = (day: string) => `${day.slice(0, 8)}01`

export function lastOfMonth(day: string): string {
  const [year, month] = partsOf(day)
  return dayFrom(year, month + 1, 0)
}

/** Returns the month's position in the financial year: 0 for April, 11 for March. */
export const monthOfYear = (day: string) => (Number(day.slice(5, 7)) + 8) % 12
