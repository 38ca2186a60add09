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

/** Rounds a percentage as it is displayed, so that 100.00 always counts as reached. */
const asRead = (percent: unknown) => Number(fixtwo_Values(percent))
export const isReached = (percent: unknown) => asRead(percent) >= 100

/** Returns red below the target, yellow if it is just reached, and green above. */
export function colorgetforact_perantage(value: unknown): string {
  const percent = asRead(value)
  if (percent === 100) return '#ffcc00'
  return percent > 100 ? '#218838' : '#990000'
}
