import { contractPurpose } from '@/approvals/kinds'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runOnce, type Step } from '@/kit/requests/chain'
import { fewNames } from '@/kit/requests/partly-saved'
import { ExplainedError, FinalError } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { changesCustomer, type QuotationRecord } from '../../quotations/stored-quotation'
import type { LiftEntry } from '../../schedules/lift-entry'
import type { ContractRecord } from '../stored-contract'
import { readWaiting } from '../views/request'
import { lookAt, unlessCovered } from './covered-lifts'

type QuotedLift = Pick<LiftEntry, 'lift_id' | 'lift_code'>

const REPLACED = ['Merged with O/S', 'Contract Renewed']

/**
 * Whether the new contract has to end a previous one. That may have been cancelled or replaced since the
 * quotation was created. If its replacement was rejected, the new contract takes its place.
 */
async function isToEnd(previous: Partial<ContractRecord>, quotation_id: Id): Promise<boolean> {
  const { status, new_contract_id } = previous
  // The status of a contract in force may have changed with an earlier request to cancel it.
  if (!status || contractPurpose(previous) !== 'contract') return true
  if (!REPLACED.includes(status)) return false
  if (!new_contract_id) return true
  const { status: next, quotation_detail_id } = await lookAt(new_contract_id)
  // An interrupted attempt may have created the contract for this quotation and stopped there.
  return next === 'Contract Rejected' || sameId(quotation_detail_id ?? null, quotation_id)
}

/**
 * Returns the lifts of a renewal that were demerged from their contract since, or leave it on a later day,
 * unless another of the contracts covers them.
 */
function leaversIn(lifts: readonly QuotedLift[], previous: readonly Partial<ContractRecord>[]) {
  const has = (ids: readonly Id[] | null | undefined, lift: QuotedLift) =>
    ids?.some((id) => sameId(id, lift.lift_id))
  return lifts.filter(
    (lift) =>
      previous.some(({ demerged_ids }) => has(demerged_ids, lift)) &&
      !previous.some(({ lift_ids, demerged_ids }) => has(lift_ids, lift) && !has(demerged_ids, lift)),
  )
}

/**
 * Returns the steps that run before and after a quotation becomes a contract: `check` stops if that is no
 * longer possible, and `end` ends the contracts that the quotation merges or renews. `needsApproval` is
 * whether requests for contracts have approvers.
 */
export function previousContracts(
  quotation: QuotationRecord,
  lifts: readonly QuotedLift[],
  new_contract_id: () => number,
  start: () => string,
  needsApproval: boolean,
): { check: Step[]; end: Step[] } {
  const { id: quotation_detail_id, merger_contract_ids, renewal_contract_ids } = quotation
  const merges = Boolean(merger_contract_ids?.length)
  const previous = (merges ? merger_contract_ids : renewal_contract_ids) ?? []
  let ending: number[] = []
  /** Whether the warnings have been shown. */
  let isAsked = false

  const covered = unlessCovered(quotation, () => [new_contract_id(), ...previous])
  const free = runOnce({
    failure: 'Nothing was saved.',
    async run() {
      // No one could decide on a request for a contract that has ended.
      const waiting = await Promise.all(previous.map(readWaiting))
      const reasons = waiting.flatMap(({ reason }) => reason || [])
      if (reasons.length) throw new FinalError(reasons.join(' '))
      const contracts = await Promise.all(previous.map(lookAt))
      const areToEnd = await Promise.all(contracts.map((one) => isToEnd(one, quotation_detail_id)))
      ending = previous.filter((_, place) => areToEnd[place])
      const doubts = needsApproval ? waiting.flatMap(({ doubt }) => doubt || []) : []
      const leavers = merges ? [] : leaversIn(lifts, contracts).map(({ lift_code }) => lift_code)
      if (leavers.length) doubts.push(`Demerged, but still in this renewal: ${leavers.join(', ')}.`)
      if (merges && ending.length) {
        const numbers = contracts.flatMap(({ contract_no }, place) =>
          areToEnd[place] ? (contract_no ?? []) : [],
        )
        doubts.push(
          `Continuing ends these contracts and their pending payments${needsApproval ? ', even if the new one is rejected' : ''}: ${fewNames(numbers)}.`,
        )
      }
      if (doubts.length && !isAsked) {
        isAsked = true
        throw new ExplainedError(`${doubts.join(' ')} Press again to continue.`)
      }
    },
  })
  const replaced = runOnce({
    failure: 'The new contract is saved, but the previous ones are still in force.',
    async run() {
      const change = merges
        ? { status: 'Merged with O/S', merged_date: start() }
        : { status: 'Contract Renewed' }
      const contract_params = ending.map((id) => ({ id, new_contract_id: new_contract_id(), ...change }))
      if (ending.length) await $api.put('/updateContract/multiple', { contract_params })
    },
  })
  const paymentsDropped = runOnce({
    failure: 'The previous contracts have ended, but their payments are still due.',
    async run() {
      const params = {
        contract_ids: ending,
        quotation_detail_id,
        logged_user_id: session.number('USER_ID'),
        change_flag: changesCustomer(quotation),
      }
      if (ending.length) await $api.get('/delete_pending/payments_on_merger', { params })
    },
  })
  return { check: [covered, free], end: merges ? [replaced, paymentsDropped] : [replaced] }
}
