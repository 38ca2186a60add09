import { fixtwo_Values, to_checkBy_null_conditions } from '@/kit/values/amounts'

/** The ways to calculate the achievement. Their saved names do not describe the formulas. */
const WAYS: Record<string, { label: string; share(target: number, actual: number): number }> = {
  'Target-Actual': { label: '(Target / Actual) * 100', share: (target, actual) => target / actual },
  'Actual-Target': { label: '(Actual / Target) * 100', share: (target, actual) => actual / target },
  'Target/Actual': {
    label: '(Target - Actual) / Target',
    share: (target, actual) => (target - actual) / target,
  },
  'Actual/Target': {
    label: '(Actual - Target) / Target',
    share: (target, actual) => (actual - target) / target,
  },
}

/** The options for a select field in the KPI forms. */
export const achievementWays = Object.entries(WAYS).map(([value, { label }]) => ({ title: label, value }))

export const achievementLabel = (way: string | null) => (way && WAYS[way]?.label) || ''

/**
 * Returns the achievement in percent. If less is better, an actual of 0, such as no complaints, is 100 %.
 * Null means that no actual was entered.
 */
export function achievement(way: string | null, target: number, actual: number | null): number {
  if (way === 'Target-Actual' && actual === 0) return 100
  return to_checkBy_null_conditions(((way && WAYS[way]?.share(target, actual ?? 0)) || 0) * 100)
}

/** What decides how good a percentage is. */
interface Measure {
  way: string | null | undefined
  hasResult: boolean
}

/**
 * Returns how far a percentage is above the target, rounded as it is displayed. The target is 100 %, or 0 %
 * for the two ways that calculate a difference. For these, a missing result can look like a very good one.
 */
function lead(percent: unknown, measure?: Measure): number {
  const shown = Number(fixtwo_Values(percent))
  const isDifference = measure?.way === 'Target/Actual' || measure?.way === 'Actual/Target'
  if (!isDifference) return shown - 100
  return measure.hasResult ? shown : -100
}
export const isReached = (percent: unknown, measure?: Measure) => lead(percent, measure) >= 0

/** Returns red below the target, yellow if it is just reached, and green above. */
export function colorgetforact_perantage(percent: unknown, measure?: Measure): string {
  const above = lead(percent, measure)
  if (above === 0) return '#ffcc00'
  return above > 0 ? '#218838' : '#990000'
}
