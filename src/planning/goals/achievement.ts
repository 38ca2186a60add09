import { isBlank } from '@/kit/values/ids'
import { achievement as achievementBy } from '@/performance/scorecard/achievement'
import type { Amount, StoredFigure } from './goal-figures'

/** The target and the result of a month or period. */
export interface Point {
  month: string
  target: Amount
  actual: Amount
}

const numberOf = (amount: Amount | undefined) => Number.parseFloat(String(amount ?? '')) || 0

/**
 * Returns how much of a target was achieved, in percent, by the formula of the KPI if it is known. Returns 0
 * if there is no target or no result.
 */
export function achievement({ target, actual }: Point, formula?: string | null): number {
  if (!numberOf(target) || !hasResult({ actual })) return 0
  return achievementBy(formula || 'Actual-Target', numberOf(target), numberOf(actual))
}

export const hasResult = ({ actual }: Pick<Point, 'actual'>) => !isBlank(actual)

/** Whether a target was reached. Formulas that begin with the target are those for which less is better. */
export const isReached = ({ target, actual }: Point, formula?: string | null) =>
  formula?.startsWith('Target') ? numberOf(actual) <= numberOf(target) : numberOf(actual) >= numberOf(target)

/** Returns the target and the result of each period that has at least one of them. */
export function pointsOf(
  periods: readonly string[],
  targets: readonly StoredFigure[],
  actuals: readonly StoredFigure[],
): Point[] {
  const of = (rows: readonly StoredFigure[], period: string) => rows.find(({ month }) => month === period)
  return periods.flatMap((month) => {
    const [target, actual] = [of(targets, month), of(actuals, month)]
    if (!target && !actual) return []
    return { month, target: target?.value ?? actual?.value ?? null, actual: actual?.actual_value ?? null }
  })
}
