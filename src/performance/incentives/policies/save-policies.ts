import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import { hasSlabs } from './policy-types'
import { policyRecord, slabRecords, type PolicyPair, type PolicyTerms } from './policy-terms'
import type { StoredSlab } from './slabs'

/** What the slabs of a policy pay. */
export async function readSlabs({ id }: { id: Id }) {
  const params = { entity_id: session.text('ENTITY_ID'), non_app_inc_id: [id] }
  return listOf<StoredSlab>(await $tenant.get('ranges_slabs_views', { params }))
}

/** Ends policies before others take their place. */
export const endPolicies = (policies: readonly { id: Id }[]) =>
  $tenant.get('non_appraisals_based_bulk_inactivation', {
    params: { incentive_ids: policies.map(({ id }) => id), entity_id: session.text('ENTITY_ID') },
  })

/** Stores policies and answers them with their ids; the back end ends the earlier ones of the same pairs. */
export async function storePolicies(non__appraisal__incentive: readonly object[]) {
  const answer = await $tenant.post('non_appraisal_incentive_multiple_insert', { non__appraisal__incentive })
  return listOf<{ id: Id; emp_id: Id; kpi_id: Id }>(answer)
}

/** Gives every pair a policy on the same terms. A second try may begin anew: what it finds it replaces. */
export async function savePolicies(terms: PolicyTerms, pairs: readonly PolicyPair[], ended: () => void) {
  const stored = await storePolicies(pairs.map((pair) => policyRecord(terms, pair)))
  ended()
  if (!hasSlabs(terms.type)) return
  await $tenant.post('non__appraisal__slabs_multiple_insert', {
    non__appraisal__slabs: slabRecords(terms, stored),
  })
}
