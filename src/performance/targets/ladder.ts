import { fixtwo_Values } from '@/kit/values/amounts'

type Typed = number | string | null

const numberOf = (value: Typed) => Number.parseFloat(String(value ?? '')) || 0

/**
 * Returns the target of each level. The base level gets `base`, and each further level is one more step away.
 * A step is an amount or a percentage of the base. Without any entry, all levels are null. An entered 0
 * counts as a value.
 */
export function ladder(
  levels: readonly { changeflag: string | null }[],
  base: Typed,
  step: Typed,
  percent: boolean,
): (number | null)[] {
  if (!base && !step) return levels.map(() => null)
  const start = numberOf(base)
  const change = percent ? (start * numberOf(step)) / 100 : numberOf(step)
  const place = baseLevel(levels)
  return levels.map((_, index) => exact(start + (index - place) * change))
}

/** Removes floating-point errors, so that 2.3 is not below a level of 2.3000000000000003. */
const exact = (value: number) => Number(value.toPrecision(14))

/** Returns the position of the base level, or of the lowest level if none is marked. */
export const baseLevel = (levels: readonly { changeflag: string | null }[]) =>
  Math.max(
    0,
    levels.findIndex(({ changeflag }) => changeflag === 'Y'),
  )

/** Returns the step from the base to the next level, or an empty string for a percentage if the base is 0. */
export function deriveStep(other: Typed, base: Typed, percent: boolean): string {
  const difference = numberOf(other) - numberOf(base)
  if (!percent) return fixtwo_Values(difference)
  return numberOf(base) ? fixtwo_Values((difference / numberOf(base)) * 100) : ''
}

/** Returns the base that the other levels lead to, or null if there are too few or their steps differ. */
export function deriveBase(values: readonly Typed[], place: number): number | null {
  const known = values.flatMap((value, index) => (value === null ? [] : [{ index, value: numberOf(value) }]))
  const [first, last] = [known[0], known.at(-1)]
  if (!first || !last || first === last) return null
  const step = (last.value - first.value) / (last.index - first.index)
  const valueAt = (index: number) => first.value + (index - first.index) * step
  const isEven = known.every(({ index, value }) => Math.abs(value - valueAt(index)) < 0.01)
  return isEven ? exact(valueAt(place)) : null
}
