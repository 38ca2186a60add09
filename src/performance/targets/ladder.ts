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
  // Whoever reaches 2.3 must not miss a level at 2.3000000000000003.
  return levels.map((_, index) => Number((start + (index - place) * change).toPrecision(14)))
}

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
