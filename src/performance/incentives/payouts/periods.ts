import { dayjs } from '@/kit/values/dates'
import { monthKey, periodsOf, type Frequency, type Month } from '../../year/appraisal-year'

export type PayFrequency = 'yearly' | 'halfyearly' | 'quarterly' | 'monthly'

export const PAY_FREQUENCIES: readonly { value: PayFrequency; title: string; step: number }[] = [
  { value: 'yearly', title: 'Yearly', step: 12 },
  { value: 'halfyearly', title: 'Half Yearly', step: 6 },
  { value: 'quarterly', title: 'Quarterly', step: 3 },
  { value: 'monthly', title: 'Monthly', step: 1 },
]

const NAMES: Record<PayFrequency, Frequency> = {
  yearly: 'Yearly',
  halfyearly: 'HalfYearly',
  quarterly: 'Quarterly',
  monthly: 'Monthly',
}

/** A part of the year with the day on which it is paid. */
export interface PayPeriod {
  /** "Q1", "H2", "Y1" or the name of a month. */
  sub_type: string
  /** The month that closes it: "jun". */
  month: string
  /** "15-07", or empty while no day is set. */
  date: string
}

/** The periods of a frequency, none of them with a day yet. */
export const payPeriods = (type: PayFrequency | null, months: readonly Month[]): PayPeriod[] =>
  type === null
    ? []
    : periodsOf(NAMES[type], months).map(({ name, month }) => ({
        sub_type: name,
        month: monthKey(month),
        date: '',
      }))

/** The periods of a frequency with the days on which they are paid already. */
export const withDates = (
  periods: readonly PayPeriod[],
  dated: readonly { sub_type: string; date: string | null }[],
): PayPeriod[] => {
  const dates = new Map(dated.map(({ sub_type, date }) => [sub_type, date]))
  return periods.map((period) => ({ ...period, date: dates.get(period.sub_type) ?? '' }))
}

/**
 * Gives every period the day of the first one, moved on by its months. Each is counted from the first: after 31-01 and
 * 28-02 comes 31-03. The 29th of February counts as the 28th where the year has none.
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

/** The same for all periods that are stored together; no part of it is padded. */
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
