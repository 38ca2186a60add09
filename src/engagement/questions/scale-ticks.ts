import { isBlank } from '@/kit/values/ids'
import type { RangeFields } from './question'

/** More positions than anybody can tell apart on a slider. */
const MOST_TICKS = 1000

/**
 * The ticks from the minimum to the maximum, which is always the last one. Null when the steps do not lead there: an
 * interval of zero or less, one that is lost in rounding, or too many ticks.
 */
export function scaleTicks(min: number, max: number, interval: number): string[] | null {
  if (!(interval > 0) || !Number.isFinite(min) || !Number.isFinite(max)) return null
  const ticks = [min]
  for (let value = min + interval; value < max; value += interval) {
    if (ticks.push(value) === MOST_TICKS) return null
  }
  return [...ticks, max].map(String)
}

/** The same for the fields of a form; a field left empty is no zero. */
export const ticksOf = ({ min, max, interval }: RangeFields) =>
  [min, max, interval].some(isBlank) ? null : scaleTicks(Number(min), Number(max), Number(interval))

/** Ticks in the order of their whole numbers; those with the same one stay as they were. */
export const orderTicks = <Row>(rows: readonly Row[], textOf: (row: Row) => string): Row[] =>
  rows.toSorted((a, b) => wholeNumber(textOf(a)) - wholeNumber(textOf(b)))

const wholeNumber = (text: string) => Number.parseInt(text, 10) || 0
