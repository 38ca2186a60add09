import { fixtwo } from '@/kit/values/amounts'
import { sameId, type Id } from '@/kit/values/ids'
import type { Typed } from '../policies/slabs'

/** How the amount is set that a rating at the threshold pays. */
export type BasePolicy = 'adhoc' | 'percentage' | 'no_of_months'

/** What the amounts of all levels follow from. */
export interface LevelTerms {
  type_of_policy: BasePolicy
  average_salary: Typed
  percentage_of_salary: Typed
  no_of_months_from_salary: Typed
  /** The amount itself, where it is typed. */
  baselvl_amt: Typed
  /** The change is a percentage of the base, not an amount. */
  base_incentive_toggle: boolean
  change_value: Typed
  threshold_performance: Id | null
}

const read = (value: Typed) => Number(value) || 0

/** What a rating at the threshold pays. */
export function baseOf(terms: LevelTerms): number {
  const salary = read(terms.average_salary)
  if (terms.type_of_policy === 'percentage') return (salary * read(terms.percentage_of_salary)) / 100
  if (terms.type_of_policy === 'no_of_months') return salary * read(terms.no_of_months_from_salary)
  return read(terms.baselvl_amt)
}

/**
 * What each level pays, in the order of the levels: nothing below the threshold, the base at it, and one more change for
 * each level above. Where the threshold is no level any more, all of them lie above it.
 */
export function expected_change_loop(terms: LevelTerms, levels: readonly { id: Id }[]): string[] {
  const base = baseOf(terms)
  const change = read(terms.change_value)
  const threshold = levels.findIndex(({ id }) => sameId(id, terms.threshold_performance))
  return levels.map((_, place) => {
    const steps = place - threshold
    if (steps < 0) return fixtwo(0)
    const amount = terms.base_incentive_toggle ? base + (base * change * steps) / 100 : base + change * steps
    // Binary fractions must not take a half away.
    return fixtwo(amount.toPrecision(14))
  })
}
