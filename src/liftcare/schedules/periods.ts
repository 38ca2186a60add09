import { addDays, addMonths, daysBetween, wholeMonths } from './days'
import { numberOf, twoDecimals, wholePart } from './figures'
import type { LiftEntry, Period, Typed } from './lift-entry'

/** Extra days up to this number are not paid for. More of them count as a whole month. */
const UNPAID_DAYS = 15

export const blankPeriod = (from: string | null = null): Period => ({
  renewal_type_id: null,
  no_of_years: 0,
  no_of_months: 0,
  no_of_days: 0,
  amc_start_date: from,
  end_date: null,
  end_date1: null,
  total_month: 0,
  basic_value: 0,
  per_month: 0,
  hike: 0,
})

export const isFree = ({ renewal_type_id: type }: Period) => type?.renewaltype === 'Free'
const isConversion = ({ renewal_type_id: type }: Period) => type?.renewaltype === 'Free to paid'

const perMonth = (months: number, basicValue: Typed): Typed =>
  months > 0 && numberOf(basicValue) > 0 ? twoDecimals(wholePart(basicValue) / months) : 0

/** Calculates the paid months, the end and the price per month of a period. */
function calculated(period: Period): Period {
  const months = wholePart(period.no_of_months) + Math.trunc(12 * numberOf(period.no_of_years))
  const days = wholePart(period.no_of_days)
  const total_month = days > UNPAID_DAYS ? months + 1 : months
  const next = period.amc_start_date && addDays(addMonths(period.amc_start_date, months), days)
  return {
    ...period,
    total_month,
    end_date1: next,
    end_date: next && total_month > 0 ? addDays(next, -1) : next,
    per_month: perMonth(total_month, period.basic_value),
  }
}

/**
 * Returns the years of a saved period with their fraction. Only whole years are saved, but `total_month`
 * counts all months. Two decimals, rounded up, give the same `total_month` again.
 */
export function yearsOf(stored: Pick<Period, 'no_of_months' | 'no_of_days' | 'total_month'>): number {
  const forDays = wholePart(stored.no_of_days) > UNPAID_DAYS ? 1 : 0
  const months = stored.total_month - forDays - wholePart(stored.no_of_months)
  return Math.ceil((months * 100) / 12) / 100
}

/** Returns the length of a period that ends on a given day. */
export function lengthUpTo(start: string, end: string) {
  const next = addDays(end, 1)
  const months = wholeMonths(start, next)
  const days = daysBetween(addMonths(start, months), next)
  // A period without a paid month ends on the day on which the next one begins.
  const isUnpaid = months === 0 && days <= UNPAID_DAYS
  return {
    no_of_years: Math.trunc(months / 12),
    no_of_months: months % 12,
    no_of_days: isUnpaid ? days - 1 : days,
  }
}

/**
 * Recalculates the periods from position `from` on. Each one after that begins where the previous one ends.
 */
export function chained(periods: readonly Period[], from = 0): Period[] {
  const all: Period[] = []
  for (const [place, period] of periods.entries()) {
    const before = all.at(-1)
    const start = before && place > from ? (before.end_date1 ?? period.amc_start_date) : period.amc_start_date
    all.push(place < from ? period : calculated({ ...period, amc_start_date: start }))
  }
  return all
}

/** Adds a period of the same length after the last one. */
export function withAnother(periods: readonly Period[]): Period[] {
  const last = periods.at(-1)
  const next = {
    ...blankPeriod(last?.end_date1 ?? null),
    no_of_years: last?.no_of_years || 0,
    no_of_months: last?.no_of_months || 0,
    no_of_days: last?.no_of_days || 0,
  }
  return chained([...periods, next], periods.length)
}

/** Removes a period and closes the gap that it leaves. */
export const without = (periods: readonly Period[], place: number): Period[] =>
  chained(periods.toSpliced(place, 1), Math.max(place - 1, 0))

/** Returns the price increase in per cent, or 0 if there was no price before. */
const risen = (from: Typed | undefined, to: Typed): Typed => {
  const percent = numberOf(from) && twoDecimals(((numberOf(to) - numberOf(from)) / numberOf(from)) * 100)
  return percent === '-0.00' ? '0.00' : percent
}

/** Calculates the hike of a lift's first period, unless it is free or a conversion. */
export type FirstHike = (lift: LiftEntry, period: Period) => Typed

/** Returns 0, for lifts that have no previous price. */
export const noFirstHike: FirstHike = () => 0

/** Compares the price per month with that of the previous contract. */
export const againstPreviousContract: FirstHike = (lift, { per_month }) =>
  risen(lift.previous_contract_per_month, per_month)

function hikeOf(lift: LiftEntry, place: number, periods: readonly Period[], firstHike: FirstHike): Typed {
  const period = periods[place]!
  if (!period.renewal_type_id || isFree(period)) return 0
  if (isConversion(period)) {
    const [sold, price] = [numberOf(lift.sales_tcv), numberOf(period.basic_value)]
    return sold > 0 && price > 0 ? twoDecimals((price / sold) * 100) : 0
  }
  const before = periods[place - 1]
  if (!before) return firstHike(lift, period)
  return numberOf(before.per_month) > 0 && numberOf(period.per_month) > 0
    ? risen(before.per_month, period.per_month)
    : 0
}

/** Returns the periods with their hikes recalculated. */
export const withHikes = (lift: LiftEntry, periods: readonly Period[], firstHike: FirstHike): Period[] =>
  periods.map((period, place) => ({ ...period, hike: hikeOf(lift, place, periods, firstHike) }))

/** Returns the first and the last day of consecutive periods. */
export const spanOf = (periods: readonly Period[]) => ({
  total_start_date: periods[0]?.amc_start_date ?? null,
  total_end_date: periods.at(-1)?.end_date ?? null,
})

/** Returns the lift with new periods, recalculated from position `from` on. */
export function withPeriods(
  lift: LiftEntry,
  periods: readonly Period[],
  firstHike: FirstHike,
  from = 0,
): LiftEntry {
  const amc_dataset = withHikes(lift, chained(periods, from), firstHike)
  return { ...lift, amc_dataset, ...spanOf(amc_dataset) }
}

/** Adds up the prices of all periods of all lifts, without their decimals. */
export const totalBasicValue = (lifts: readonly LiftEntry[]): number =>
  lifts.reduce(
    (sum, { amc_dataset }) =>
      amc_dataset.reduce((part, { basic_value }) => part + wholePart(basic_value), sum),
    0,
  )

/** Returns the earliest start and the latest end of all lifts. */
export function paymentSpan(lifts: readonly LiftEntry[]) {
  const starts = lifts.flatMap(({ total_start_date: day }) => day ?? [])
  const ends = lifts.flatMap(({ total_end_date: day }) => day ?? [])
  const isKnown = starts.length > 0 && ends.length > 0
  return {
    payment_start_date: isKnown ? starts.reduce((a, b) => (b < a ? b : a)) : null,
    payment_end_date: isKnown ? ends.reduce((a, b) => (b > a ? b : a)) : null,
  }
}
