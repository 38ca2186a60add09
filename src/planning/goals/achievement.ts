import type { Amount, StoredFigure } from './goal-figures'

/** Target and result of a month or period. */
export interface Point {
  month: string
  target: Amount
  actual: Amount
}

const numberOf = (amount: Amount | undefined) => Number.parseFloat(String(amount ?? '')) || 0

/** How much of a target has been reached, in percent; without a target there is nothing to judge. */
export const achievement = ({ target, actual }: Point) =>
  numberOf(target) ? (numberOf(actual) / numberOf(target)) * 100 : 0

export const isReached = ({ target, actual }: Point) => numberOf(actual) >= numberOf(target)

/** Targets and results meet by their month or period, in the order given. */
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
