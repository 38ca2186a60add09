import type { Call } from '../../engine/call'
import { toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { visibility } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same } from '../../engine/values'
import { findTable } from '../../tables'

/** The values of a year by month field, such as "apr". */
export interface ByMonth {
  get(field: string): number | undefined
}

/** Returns the targets of a level by month. `counts` can leave out days of a daily target. */
export function targetsByMonth(
  records: Records,
  header: Row | undefined,
  level: unknown,
  counts: (day: Row) => boolean = () => true,
): ByMonth {
  if (!header) return new Map()
  const ofLevel = (row: Row) => row.active && same(row.rating_id, level)
  if (header.frequency === 'Daily') {
    const days = records
      .holding('daily_target', 'set_target_id', header.id)
      .filter((day) => ofLevel(day) && counts(day))
    return sumByMonth(days, 'freq_value')
  }
  const row = records.holding('monthly_target', 'set_target_id', header.id).find(ofLevel)
  return {
    get(field) {
      const value = row?.[field]
      return value === null || value === undefined ? undefined : Number(value)
    },
  }
}

/** Returns the actual values that the user may see, by month. */
export function actualsByMonth(call: Call, pair: Row | object, header: Row | undefined): ByMonth {
  const table = findTable(header?.frequency === 'Daily' ? 'daily_actual' : 'monthly_actual')
  return resultsByMonth(call.records, pair, header, visibility(call, table))
}

/** Returns the actual values by month. Without `isSeen`, it includes values that the user may not see. */
export function resultsByMonth(
  records: Records,
  pair: object,
  header: Row | undefined,
  isSeen: (row: Row) => boolean = () => true,
): ByMonth {
  const isDaily = header?.frequency === 'Daily'
  const rows = records
    .where(isDaily ? 'daily_actual' : 'monthly_actual', { ...pair, active: true })
    .filter((row) => hasResult(row) && isSeen(row))
  if (isDaily) return sumByMonth(rows, 'actual')
  return new Map(rows.map(({ month, actual }) => [String(month).toLowerCase(), Number(actual)]))
}

/** An empty field means that there is no result, not that the result is 0. */
const hasResult = ({ actual }: Row) => actual !== '' && actual !== null

/** Returns the days on which a KPI with daily targets has a result. */
export const resultDays = (records: Records, pair: object): ReadonlySet<string> =>
  new Set(
    records
      .where('daily_actual', { ...pair, active: true })
      .filter(hasResult)
      .map(({ freq_date }) => String(freq_date)),
  )

/**
 * Returns which days of a daily target count. In a month with results, these are the days that are over or
 * have a result; if less is better, only those with a result. Other months keep their whole target.
 */
export function countedDays(
  records: Records,
  kpi: Row | undefined,
  pair: object,
  header: Row | undefined,
): ((day: Row) => boolean) | undefined {
  if (header?.frequency !== 'Daily') return undefined
  const results = resultDays(records, pair)
  const months = new Set([...results].map((day) => day.slice(0, 7)))
  const today = toDay(records.now)
  return ({ freq_date }) => {
    const day = String(freq_date)
    return results.has(day) || !months.has(day.slice(0, 7)) || (!isLessBetter(kpi) && day < today)
  }
}

function sumByMonth(days: Row[], value: string): ByMonth {
  const sums = new Map<string, number>()
  for (const day of days) {
    const field = String(day.freq_month).toLowerCase()
    sums.set(field, (sums.get(field) ?? 0) + Number(day[value] ?? 0))
  }
  return sums
}

/** Combines the values of several periods by the calculation method of the KPI. */
export function together(method: unknown, values: { value: number; weight: number }[]): number {
  const sum = values.reduce((total, { value }) => total + value, 0)
  if (method === 'avg') return rounded(sum / (values.length || 1))
  if (method !== 'weighted_avg') return rounded(sum)
  const weights = values.reduce((total, { weight }) => total + weight, 0)
  return rounded(values.reduce((total, { value, weight }) => total + value * weight, 0) / (weights || 1))
}

/** Whether less is better. Without a result, such a KPI would seem to be at its best. */
export const isLessBetter = (kpi: Row | undefined) =>
  ['Target-Actual', 'Target/Actual'].includes(String(kpi?.age_variance_formula))

/** Whether the achievement is a difference from the target, so that 0 % means that it is reached. */
export const isDifference = (kpi: Row | undefined) =>
  ['Target/Actual', 'Actual/Target'].includes(String(kpi?.age_variance_formula))

/** Whether less is better and the result is 0, such as no complaints. That is the best possible result. */
export const isFlawless = (kpi: Row | undefined, target: number | null, actual: number | null) =>
  kpi?.age_variance_formula === 'Target-Actual' && target !== null && actual === 0

/**
 * Returns the achievement in percent, which is 0 without a result. The names of the formulas do not match
 * what they calculate.
 */
export function achievement(kpi: Row | undefined, target: number | null, actual: number | null): number {
  if (actual === null) return 0
  if (isFlawless(kpi, target, actual)) return 100
  const [T, A] = [Number(target ?? 0), actual]
  const ways: Record<string, number> = {
    'Target-Actual': T / A,
    'Actual-Target': A / T,
    'Target/Actual': (T - A) / T,
    'Actual/Target': (A - T) / T,
  }
  const share = ways[String(kpi?.age_variance_formula)] ?? 0
  return Number.isFinite(share) ? rounded(share * 100) : 0
}

/** Rounds to two decimals, halves away from zero. Corrects floating-point errors, so 1.005 becomes 1.01. */
export const rounded = (value: number) =>
  (Math.sign(value) * Math.round(Number(Math.abs(value * 100).toPrecision(14)))) / 100
