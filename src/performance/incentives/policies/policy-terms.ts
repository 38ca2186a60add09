import { fixtwo } from '@/kit/values/amounts'
import { session } from '@/frame/session/session'
import { today } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { percentOf } from '@/kit/values/money'
import { firstFault } from '@/kit/values/numbers'
import type { RatingLevel } from '../../scorecard/rating-set'
import { hasSlabs, type PolicyType } from './policy-types'
import { boundsFault, numberOf, slabAmount, type Slab, type Typed } from './slabs'

/** What is entered once for all pairs of an employee and a KPI. */
export interface PolicyTerms {
  type: PolicyType
  rating_id: Id | null
  effective_from: string | null
  threshold: Typed
  percentage: Typed
  amount: Typed
  min: Typed
  max: Typed
  interval: Typed
  /** The edge of a slab to which its percentage refers. */
  on: 'min' | 'max'
  slabs: Slab[]
}

/** The level that targets are laid around: the one that is marked, else the first. */
export const baseLevelOf = (levels: readonly RatingLevel[]): Id | null =>
  (levels.find(({ changeflag }) => changeflag === 'Y') ?? levels[0])?.id ?? null

export const newTerms = (type: PolicyType, levels: readonly RatingLevel[]): PolicyTerms => ({
  type,
  rating_id: baseLevelOf(levels),
  effective_from: today(),
  threshold: null,
  percentage: null,
  amount: null,
  min: null,
  max: null,
  interval: null,
  on: 'min',
  slabs: [],
})

/** Whose goal is paid. */
export interface PolicyPair {
  emp_id: Id
  kpi_id: Id
  dept_id: Id | null
  sub_debpt_id: Id | null
}

/** The amount of a fixed policy: typed, or worked out from the threshold and its percentage. */
export function fixedAmount(type: PolicyType, threshold: Typed, percentage: Typed, amount: Typed) {
  return type === 'fixed_percentage' ? fixtwo(percentOf(threshold, percentage)) : numberOf(amount)
}

/** Why terms are not stored. What is left empty would take the place of a policy that pays. */
export function termsFault(terms: PolicyTerms): string | undefined {
  const { type, slabs, min, max, interval } = terms
  const amounts = { negative: true, needed: true }
  if (!hasSlabs(type)) {
    const { threshold, percentage, amount } = terms
    const own = type === 'fixed_percentage' ? ['Incentive %', percentage] : ['Incentive Amount', amount]
    return firstFault([['Threshold %', threshold], own as [string, Typed]], amounts) || undefined
  }
  if (!slabs.length) return 'Please Fill All Details'
  const typed = type === 'slabs_percentage' ? 'incentive_percentage' : 'incentive_amount'
  const fault = firstFault(
    slabs.map((slab) => [`Slab ${slab.sno}`, slab[typed]]),
    amounts,
  )
  return fault || boundsFault(min, max, interval)
}

export function policyRecord(terms: PolicyTerms, { emp_id, kpi_id, dept_id, sub_debpt_id }: PolicyPair) {
  const { type, rating_id, effective_from, threshold, percentage, amount } = terms
  return {
    effective_from,
    type,
    rating_id,
    ...(hasSlabs(type)
      ? {
          min_slabs: numberOf(terms.min),
          max_slabs: numberOf(terms.max),
          interval_for_slabs: numberOf(terms.interval),
          slabs_percentage_on: type === 'slabs_percentage' ? terms.on : '',
        }
      : {
          threshhold_performance: numberOf(threshold),
          incentive_amount: fixedAmount(type, threshold, percentage, amount),
          incentive_percentage: type === 'fixed_percentage' ? numberOf(percentage) : null,
        }),
    emp_id,
    kpi_id,
    dept_id: isBlank(dept_id) ? null : dept_id,
    sub_debpt_id: sub_debpt_id ?? null,
    entity: session.text('ENTITY_ID'),
    created_by: session.text('USER_ID'),
  }
}

/** Every slab for every policy that has been stored. */
export const slabRecords = (
  { type, on, effective_from, slabs }: PolicyTerms,
  stored: readonly { id: Id; emp_id: Id; kpi_id: Id }[],
) =>
  stored.flatMap(({ id, emp_id, kpi_id }) =>
    slabs.map((slab) => ({
      entity: session.text('ENTITY_ID'),
      effective_from,
      emp_id,
      kpi_id,
      slabs_percentage_on: on,
      type,
      from_slabs: slab.from_slab,
      to_slabs: slab.to_slab,
      incentive_amount: type === 'slabs_percentage' ? slabAmount(slab, on) : numberOf(slab.incentive_amount),
      incentive_percentage: type === 'slabs_percentage' ? numberOf(slab.incentive_percentage) : null,
      non_app_inc_id: id,
    })),
  )
