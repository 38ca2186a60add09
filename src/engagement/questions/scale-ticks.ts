import { isBlank } from '@/kit/values/ids'
import type { RangeFields } from './question'

/** More ticks could not be told apart on a slider. */
const MOST_TICKS = 1000

/**
 * Returns the ticks from the minimum to the maximum, which is always the last one. Returns null if the
 * interval is not positive, or so small that there would be too many ticks.
 */
export function scaleTicks(min: number, max: number, interval: number): string[] | null {
  if (!(interval > 0) || !Number.isFinite(min) || !Number.isFinite(max)) return null
  const ticks = [min]
  for (let value = min + interval; value < max; value += interval) {
    if (ticks.push(value) === MOST_TICKS) return null
  }
  return [...ticks, max].map(String)
}

/** Returns the ticks for the range in a form, or null if a field is empty or there are no valid ticks. */
export const ticksOf = ({ min, max, interval }: RangeFields) =>
  [min, max, interval].some(isBlank) ? null : scaleTicks(Number(min), Number(max), Number(interval))

/** Sorts ticks by their whole numbers. Those with the same whole number keep their order. */
export const orderTicks = <Row>(rows: readonly Row[], textOf: (row: Row) => string): Row[] =>
  rows.toSorted((a, b) => wholeNumber(textOf(a)) - wholeNumber(textOf(b)))

const wholeNumber = (text: string) => Number.parseInt(text, 10) || 0
