import { fixtwo } from '@/kit/values/amounts'
import { session } from '@/frame/session/session'
import { today } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { percentOf } from '@/kit/values/money'
import { firstFault } from '@/kit/values/numbers'
import type { RatingLevel } from '../../scorecard/rating-set'
import { hasSlabs, type PolicyType } from './policy-types'
import { boundsFault, numberOf, slabAmount, type Slab, type Typed } from './slabs'

/** The terms that are entered once for all selected employees and KPIs. */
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
  /** The limit of a slab to which its percentage applies. */
  on: 'min' | 'max'
  slabs: Slab[]
  /** The limits and the interval with which the slabs were built. */
  slabsFor: (number | null)[]
}

export const limitsOf = ({ min, max, interval }: Pick<PolicyTerms, 'min' | 'max' | 'interval'>) =>
  [min, max, interval].map(numberOf)

/** Returns the tenant's base level: the marked one, or else the first. */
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
  slabsFor: [],
})

/** An employee and a KPI for which they are paid. */
export interface PolicyPair {
  emp_id: Id
  kpi_id: Id
  dept_id: Id | null
  sub_debpt_id: Id | null
}

/** Returns the amount of a fixed policy, as entered or as a percentage of the threshold. */
export function fixedAmount(type: PolicyType, threshold: Typed, percentage: Typed, amount: Typed) {
  return type === 'fixed_percentage' ? fixtwo(percentOf(threshold, percentage)) : numberOf(amount)
}

/** Returns why the terms cannot be saved. Empty amounts must not replace a policy that pays something. */
export function termsFault(terms: PolicyTerms): string | undefined {
  const { type, slabs, min, max, interval } = terms
  if (!terms.effective_from) return 'Please Fill All Details'
  const amounts = { negative: true, needed: true }
  if (!hasSlabs(type)) {
    const { threshold, percentage, amount } = terms
    const own = type === 'fixed_percentage' ? ['Incentive %', percentage] : ['Incentive Amount', amount]
    return firstFault([['Threshold %', threshold], own as [string, Typed]], amounts) || undefined
  }
  if (!slabs.length) return 'Please Fill All Details'
  if (String(limitsOf(terms)) !== String(terms.slabsFor))
    return boundsFault(min, max, interval) ?? 'Press "Process" to renew the slabs'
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

/** Returns the records for all slabs of all saved policies. */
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
