import { dayjs, STORED_DATE } from '@/kit/values/dates'

/** One of the twelve months of the tenant's appraisal year, in the order of that year. */
export interface Month {
  mnthid: number
  /** 1 for January, whichever month begins the year. */
  monthno: number
  /** "Apr" */
  monthname: string
}

export type Frequency = 'Daily' | 'Monthly' | 'Quarterly' | 'HalfYearly' | 'Yearly' | 'Custom'

export interface Period {
  /** "Apr", "Q1", "H2", "Y1" */
  name: string
  /** The month under which the period's values are stored: the last one of the period. */
  month: Month
}

/** Parts of the year by their letter, each with the number of its months. */
const PARTS: Partial<Record<Frequency, { letter: string; months: number }>> = {
  Quarterly: { letter: 'Q', months: 3 },
  HalfYearly: { letter: 'H', months: 6 },
  Yearly: { letter: 'Y', months: 12 },
}

/** The periods of a year; with "Custom" only the chosen months, in the order in which they were chosen. */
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

/** The name under which values of a month are kept: "apr". */
export const monthKey = ({ monthname }: Month) => monthname.toLowerCase()

/** The year that ends in a calendar year: 2025 gives "2024-25". */
const yearEndingIn = (year: number) => `${year - 1}-${String(year).slice(-2)}`

/**
 * The appraisal year to which a day belongs. It bears the name of the calendar year in which it ends and of the one
 * before, even if it runs from January to December: "2024-25" is 2025 then.
 */
export function yearOf(day: Date, months: readonly Month[]): string {
  const isOver = day.getMonth() + 1 > (months.at(-1)?.monthno ?? 12)
  return yearEndingIn(day.getFullYear() + (isOver ? 1 : 0))
}

/** The years that end from some years ago to some years ahead; three and five on most screens. */
export function yearsAround(today: Date, back = 3, ahead = 5): string[] {
  const first = today.getFullYear() - back
  return Array.from({ length: back + ahead + 1 }, (_, index) => yearEndingIn(first + index))
}

/** The first day of a month of some year. */
export function firstDayOf(month: Month, year: string, months: readonly Month[]): Date {
  const ends = Number(year.slice(0, 4)) + 1
  const isInLastPart = month.monthno <= (months.at(-1)?.monthno ?? 12)
  return new Date(isInLastPart ? ends : ends - 1, month.monthno - 1, 1)
}

/** The first and the last day of a year; none while its months are not known. */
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
