import type { Amount, StoredFigure } from './goal-figures'

/** The target and the result of a month or period. */
export interface Point {
  month: string
  target: Amount
  actual: Amount
}

const numberOf = (amount: Amount | undefined) => Number.parseFloat(String(amount ?? '')) || 0

/** Returns how much of a target was achieved, in percent. Returns 0 if there is no target. */
export const achievement = ({ target, actual }: Point) =>
  numberOf(target) ? (numberOf(actual) / numberOf(target)) * 100 : 0

export const isReached = ({ target, actual }: Point) => numberOf(actual) >= numberOf(target)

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
