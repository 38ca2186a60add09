/**
 * Reckoning with stored days, "YYYY-MM-DD", which sort as texts. A contract has thousands of instalments, hence no date
 * library here.
 */
const partsOf = (day: string) => [+day.slice(0, 4), +day.slice(5, 7) - 1, +day.slice(8, 10)] as const

const two = (figure: number) => String(figure).padStart(2, '0')

/** The day with these parts; months and days may lie outside their bounds. */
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

/** The same day of another month, or the last one of a month that is too short. */
export function addMonths(day: string, count: number): string {
  const [year, month, date] = partsOf(day)
  return dayFrom(year, month + count, Math.min(date, daysIn(year, month + count)))
}

/** How many months have passed from one day to another. */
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

/** The month of a day, counted from April, with which the financial year begins. */
export const monthOfYear = (day: string) => (Number(day.slice(5, 7)) + 8) % 12
