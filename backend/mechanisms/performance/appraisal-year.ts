import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'

const NAMES = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')

export interface Month {
  /** Counts on from the first month's place in the calendar: 4 to 15 for a year that begins in April. */
  mnthid: number
  monthno: number
  monthname: string
}

/** Returns the twelve months of an entity's appraisal year, or none if it has not been set up. */
export const monthsOfYear = (records: Records, entity: unknown): Month[] =>
  records.kept(`months of ${String(entity)}`, ['month_master'], () => readMonths(records, entity))

function readMonths(records: Records, entity: unknown): Month[] {
  const first = NAMES.indexOf(
    String(records.where('month_master', { entity_id: entity }).at(-1)?.begin_month),
  )
  if (first < 0) return []
  return NAMES.map((_, index) => {
    const place = (first + index) % 12
    return { mnthid: first + index + 1, monthno: place + 1, monthname: NAMES[place]! }
  })
}

/** Returns the appraisal year of a day, such as "2025-26" for a year that ends in 2026. */
export function yearOf(day: Date, months: readonly Month[]): string {
  const ends = day.getFullYear() + (day.getMonth() + 1 > (months.at(-1)?.monthno ?? 12) ? 1 : 0)
  return `${ends - 1}-${String(ends).slice(-2)}`
}

/** Returns the previous year: "2024-25" for "2025-26". */
export const yearBefore = (year: string) => {
  const begins = Number(year.slice(0, 4))
  return `${begins - 1}-${String(begins).slice(-2)}`
}

/** Returns the appraisal year that a cycle rates. It stays the same after the year has ended. */
export function ratedYear({ inserted_at, app_cyc_flg }: Row, months: readonly Month[]): string {
  const launched = yearOf(new Date(String(inserted_at)), months)
  return app_cyc_flg === 'Last year' ? yearBefore(launched) : launched
}

/** Returns the first day of a month, by its place in a year. If years begin in January, "2025-26" is 2026. */
export function firstDay(year: string, place: number, months: readonly Month[]): Date {
  const begins = months[0]?.monthno ?? 1
  return new Date(Number(year.slice(0, 4)) + (begins === 1 ? 1 : 0), begins - 1 + place, 1)
}

/** Returns the last day of a month in a year like "2025-26". */
export function lastDay(year: string, month: Month | undefined, months: readonly Month[]): string {
  const place = months.findIndex(({ monthno }) => monthno === month?.monthno)
  return toDay(addDays(firstDay(year, place + 1, months), -1))
}

/** Returns the field that holds a month's value: "apr". */
export const monthField = ({ monthname }: Month) => monthname.toLowerCase()

/** The number of months that one value covers. */
const COVERED: Record<string, number> = { Quarterly: 3, HalfYearly: 6, Yearly: 12 }

/** Returns the months in which the values of a frequency are stored, and how many months each covers. */
export function closingMonths(frequency: unknown, months: readonly Month[], chosen: unknown) {
  const covered = COVERED[String(frequency)] ?? 1
  const names = frequency === 'Custom' ? [chosen].flat().map(String) : null
  return months
    .filter(({ monthname }, index) => (names ? names.includes(monthname) : (index + 1) % covered === 0))
    .map((month) => ({ month, covered }))
}
