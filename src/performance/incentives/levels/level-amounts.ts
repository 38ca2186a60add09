import { fixtwo } from '@/kit/values/amounts'
import { sameId, type Id } from '@/kit/values/ids'
import type { Typed } from '../policies/slabs'

/** How the amount for a rating at the threshold is set. */
export type BasePolicy = 'adhoc' | 'percentage' | 'no_of_months'

/** The values from which the amounts of all levels are calculated. */
export interface LevelTerms {
  type_of_policy: BasePolicy
  average_salary: Typed
  percentage_of_salary: Typed
  no_of_months_from_salary: Typed
  /** The amount for a rating at the threshold, if it is entered directly. */
  baselvl_amt: Typed
  /** Whether `change_value` is a percentage of the base, instead of an amount. */
  base_incentive_toggle: boolean
  change_value: Typed
  threshold_performance: Id | null
}

const read = (value: Typed) => Number(value) || 0

/** Returns what a rating at the threshold pays. */
export function baseOf(terms: LevelTerms): number {
  const salary = read(terms.average_salary)
  if (terms.type_of_policy === 'percentage') return (salary * read(terms.percentage_of_salary)) / 100
  if (terms.type_of_policy === 'no_of_months') return salary * read(terms.no_of_months_from_salary)
  return read(terms.baselvl_amt)
}

/**
 * Returns what each level pays: nothing below the threshold, the base amount at it, and one more change for
 * each level above. If the threshold no longer exists, all levels count as above it.
 */
export function expected_change_loop(terms: LevelTerms, levels: readonly { id: Id }[]): string[] {
  const base = baseOf(terms)
  const change = read(terms.change_value)
  const threshold = levels.findIndex(({ id }) => sameId(id, terms.threshold_performance))
  return levels.map((_, place) => {
    const steps = place - threshold
    if (steps < 0) return fixtwo(0)
    const amount = terms.base_incentive_toggle ? base + (base * change * steps) / 100 : base + change * steps
    // Removes floating-point errors, which could round a half down.
    return fixtwo(amount.toPrecision(14))
  })
}
