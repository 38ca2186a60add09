import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import { switchOffAll } from '../../switch-off'
import { hasSlabs } from './policy-types'
import { policyRecord, slabRecords, type PolicyPair, type PolicyTerms } from './policy-terms'
import type { StoredSlab } from './slabs'

/** Loads the slabs of a policy. */
export async function readSlabs({ id }: { id: Id }) {
  const params = { entity_id: session.text('ENTITY_ID'), non_app_inc_id: [id] }
  return listOf<StoredSlab>(await $tenant.get('ranges_slabs_views', { params }))
}

/** Ends policies before others replace them, and removes their ids from the set. */
export const endPolicies = (ids: Set<Id>) =>
  switchOffAll(ids, 'non_appraisals_based_bulk_inactivation', (incentive_ids) => ({
    incentive_ids,
    entity_id: session.text('ENTITY_ID'),
  }))

/** Saves policies and returns their ids. The server ends earlier policies for the same employees and KPIs. */
export async function storePolicies(non__appraisal__incentive: readonly object[]) {
  const answer = await $tenant.post('non_appraisal_incentive_multiple_insert', { non__appraisal__incentive })
  return listOf<{ id: Id; emp_id: Id; kpi_id: Id }>(answer)
}

/** Gives each pair a policy with the same terms. Can be repeated after an error, as it replaces policies. */
export async function savePolicies(terms: PolicyTerms, pairs: readonly PolicyPair[], ended: () => void) {
  const stored = await storePolicies(pairs.map((pair) => policyRecord(terms, pair)))
  ended()
  if (!hasSlabs(terms.type)) return
  await $tenant.post('non__appraisal__slabs_multiple_insert', {
    non__appraisal__slabs: slabRecords(terms, stored),
  })
}
