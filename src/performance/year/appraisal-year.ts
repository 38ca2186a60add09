import { dayjs, STORED_DATE } from '@/kit/values/dates'

/** A month of the tenant's appraisal year. Lists of months follow the order of that year. */
export interface Month {
  mnthid: number
  /** 1 for January, whichever month the year begins with. */
  monthno: number
  /** The short name, such as "Apr". */
  monthname: string
}

/** Returns a month from a response, whose number may be text. */
export const toMonth = (stored: Month): Month => ({ ...stored, monthno: Number(stored.monthno) })

export type Frequency = 'Daily' | 'Monthly' | 'Quarterly' | 'HalfYearly' | 'Yearly' | 'Custom'

export interface Period {
  /** The name of the period, such as "Apr", "Q1", "H2" or "Y1". */
  name: string
  /** The last month of the period, under which its values are saved. */
  month: Month
}

/** The letter of each longer period, and its number of months. */
const PARTS: Partial<Record<Frequency, { letter: string; months: number }>> = {
  Quarterly: { letter: 'Q', months: 3 },
  HalfYearly: { letter: 'H', months: 6 },
  Yearly: { letter: 'Y', months: 12 },
}

/** Returns the periods of a year. For "Custom", these are the `chosen` months in their order. */
export function periodsOf(
  frequency: Frequency | '' | null,
  months: readonly Month[],
  chosen: readonly string[] | null = [],
): Period[] {
  if (frequency === 'Monthly' || frequency === 'Daily') return months.map(asPeriod)
  if (frequency === 'Custom') {
    const named = new Map(months.map((month) => [month.monthname, month]))
    return (chosen ?? []).flatMap((name) => named.get(name) ?? []).map(asPeriod)
  }
  const part = frequency && PARTS[frequency]
  if (!part) return []
  return months
    .filter((_, index) => (index + 1) % part.months === 0)
    .map((month, index) => ({ name: `${part.letter}${index + 1}`, month }))
}

const asPeriod = (month: Month): Period => ({ name: month.monthname, month })

/** Returns the name under which the values of a month are saved, such as "apr". */
export const monthKey = ({ monthname }: Month) => monthname.toLowerCase()

/** Returns the name of the year that ends in a calendar year: 2025 gives "2024-25". */
const yearEndingIn = (year: number) => `${year - 1}-${String(year).slice(-2)}`

/**
 * Returns the appraisal year of a day. Its name contains the calendar year in which it ends and the one
 * before. If years begin in January, 2025 is therefore "2024-25".
 */
export function yearOf(day: Date, months: readonly Month[]): string {
  const isOver = day.getMonth() + 1 > (months.at(-1)?.monthno ?? 12)
  return yearEndingIn(day.getFullYear() + (isOver ? 1 : 0))
}

/** Returns the year that ended last month, if one did. Its last results are still to be entered. */
export function yearJustEnded(today: Date, months: readonly Month[]): string | undefined {
  const previous = yearOf(dayjs(today).subtract(1, 'month').toDate(), months)
  return previous === yearOf(today, months) ? undefined : previous
}

/** Returns a hint with the year of last month's results, if a new year has just begun and is shown. */
export function lastMonthHint(
  shown: string,
  months: readonly Month[],
  today = new Date(),
): string | undefined {
  const ended = yearJustEnded(today, months)
  return ended && shown === yearOf(today, months)
    ? `For results up to ${dayjs(today).subtract(1, 'month').format('MMMM')}, choose ${ended}`
    : undefined
}

/** Returns the names of the years around today. By default, these are 3 years back and 5 ahead. */
export function yearsAround(today: Date, back = 3, ahead = 5): string[] {
  const first = today.getFullYear() - back
  return Array.from({ length: back + ahead + 1 }, (_, index) => yearEndingIn(first + index))
}

/** Returns the first day of a month in an appraisal year. */
export function firstDayOf(month: Month, year: string, months: readonly Month[]): Date {
  const ends = Number(year.slice(0, 4)) + 1
  const isInLastPart = month.monthno <= (months.at(-1)?.monthno ?? 12)
  return new Date(isInLastPart ? ends : ends - 1, month.monthno - 1, 1)
}

/** Returns the first and last day of a year, or an empty object if its months are not known yet. */
export function datesOfYear(year: string, months: readonly Month[]): { first?: string; last?: string } {
  const [first, last] = [months[0], months.at(-1)]
  if (!first || !last) return {}
  return {
    first: dayjs(firstDayOf(first, year, months)).format(STORED_DATE),
    last: dayjs(firstDayOf(last, year, months))
      .endOf('month')
      .format(STORED_DATE),
  }
}
