import { fixtwo_Values, to_checkBy_null_conditions } from '@/kit/values/amounts'

/** How far a target has been reached, in percent. The names of the ways do not say what they compute. */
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

/** The choice of a way, for the forms of a KPI. */
export const achievementWays = Object.entries(WAYS).map(([value, { label }]) => ({ title: label, value }))

export const achievementLabel = (way: string | null) => (way && WAYS[way]?.label) || ''

/** A 0 that was entered, such as no complaint, reaches the target where less is better; no result is null. */
export function achievement(way: string | null, target: number, actual: number | null): number {
  if (way === 'Target-Actual' && actual === 0) return 100
  return to_checkBy_null_conditions(((way && WAYS[way]?.share(target, actual ?? 0)) || 0) * 100)
}

/** An achievement counts as it reads: whoever sees 100.00 has reached the target. */
const asRead = (percent: unknown) => Number(fixtwo_Values(percent))
export const isReached = (percent: unknown) => asRead(percent) >= 100

/** Red below the target, yellow on it, green above. */
export function colorgetforact_perantage(value: unknown): string {
  const percent = asRead(value)
  if (percent === 100) return '#ffcc00'
  return percent > 100 ? '#218838' : '#990000'
}
