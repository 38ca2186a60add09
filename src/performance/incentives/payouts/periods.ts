import { dayjs } from '@/kit/values/dates'
import { monthKey, periodsOf, type Frequency, type Month } from '../../year/appraisal-year'

export type PayFrequency = 'yearly' | 'halfyearly' | 'quarterly' | 'monthly'

export const PAY_FREQUENCIES: readonly { value: PayFrequency; title: string; step: number }[] = [
  { value: 'yearly', title: 'Yearly', step: 12 },
  { value: 'halfyearly', title: 'Half Yearly', step: 6 },
  { value: 'quarterly', title: 'Quarterly', step: 3 },
  { value: 'monthly', title: 'Monthly', step: 1 },
]

/** Returns the title of a frequency, or an empty string if it is unknown. */
export const frequencyTitle = (type: unknown): string =>
  PAY_FREQUENCIES.find(({ value }) => value === type)?.title ?? ''

const NAMES: Record<PayFrequency, Frequency> = {
  yearly: 'Yearly',
  halfyearly: 'HalfYearly',
  quarterly: 'Quarterly',
  monthly: 'Monthly',
}

/** A part of the year, with the date on which it is paid. */
export interface PayPeriod {
  /** The name of the period, such as "Q1", "H2", "Y1" or a month. */
  sub_type: string
  /** The last month of the period, such as "jun". */
  month: string
  /** The pay-out date, such as "15-07", or an empty string if none is set. */
  date: string
}

/** Returns the periods of a frequency, without dates. */
export const payPeriods = (type: PayFrequency | null, months: readonly Month[]): PayPeriod[] =>
  type === null
    ? []
    : periodsOf(NAMES[type], months).map(({ name, month }) => ({
        sub_type: name,
        month: monthKey(month),
        date: '',
      }))

/** Returns the periods with the dates that are already saved. */
export const withDates = (
  periods: readonly PayPeriod[],
  dated: readonly { sub_type: string; date: string | null }[],
): PayPeriod[] => {
  const dates = new Map(dated.map(({ sub_type, date }) => [sub_type, date]))
  return periods.map((period) => ({ ...period, date: dates.get(period.sub_type) ?? '' }))
}

/**
 * Copies the first date to the other periods, moved on by their months. Each is calculated from the first, so
 * 31-01 and 28-02 are followed by 31-03. In years without February 29, this date counts as the 28th.
 */
export function copyPeriodDates(periods: readonly PayPeriod[], type: PayFrequency, now: Date): PayPeriod[] {
  const [day, month] = (periods[0]?.date ?? '').split('-').map(Number)
  if (!day || !month) return [...periods]
  const step = PAY_FREQUENCIES.find(({ value }) => value === type)!.step
  const begins = dayjs(new Date(now.getFullYear(), month - 1, 1))
  const first = begins.date(Math.min(day, begins.daysInMonth()))
  return periods.map((period, index) =>
    index ? { ...period, date: first.add(index * step, 'month').format('DD-MM') } : period,
  )
}

/** Returns a tag for periods that are saved together. The parts of the time are not padded. */
export const batchTag = (prefix: string, now: Date): string =>
  prefix +
  [
    now.getFullYear(),
    now.getMonth() + 1,
    now.getDate(),
    now.getHours(),
    now.getMinutes(),
    now.getSeconds(),
    now.getMilliseconds(),
  ].join('_')
