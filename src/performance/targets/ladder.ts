import { fixtwo_Values } from '@/kit/values/amounts'

type Typed = number | string | null

const numberOf = (value: Typed) => Number.parseFloat(String(value ?? '')) || 0

/**
 * The target of every level, from the lowest up: the base level gets the base, its neighbours lie one step away each, as
 * an amount or in percent of the base. Nothing typed gives nothing; a typed 0 counts.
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

/** Whoever reaches 2.3 must not miss a level at 2.3000000000000003. */
const exact = (value: number) => Number(value.toPrecision(14))

/** The place of the base level; the lowest one where none is marked. */
export const baseLevel = (levels: readonly { changeflag: string | null }[]) =>
  Math.max(
    0,
    levels.findIndex(({ changeflag }) => changeflag === 'Y'),
  )

/** The step that leads from the base to the level beside it; none where a percentage has nothing to refer to. */
export function deriveStep(other: Typed, base: Typed, percent: boolean): string {
  const difference = numberOf(other) - numberOf(base)
  if (!percent) return fixtwo_Values(difference)
  return numberOf(base) ? fixtwo_Values((difference / numberOf(base)) * 100) : ''
}

/** The base that the values of other levels lead to; none unless they lie one step apart each. */
export function deriveBase(values: readonly Typed[], place: number): number | null {
  const known = values.flatMap((value, index) => (value === null ? [] : [{ index, value: numberOf(value) }]))
  const [first, last] = [known[0], known.at(-1)]
  if (!first || !last || first === last) return null
  const step = (last.value - first.value) / (last.index - first.index)
  const valueAt = (index: number) => first.value + (index - first.index) * step
  const isEven = known.every(({ index, value }) => Math.abs(value - valueAt(index)) < 0.01)
  return isEven ? exact(valueAt(place)) : null
}
