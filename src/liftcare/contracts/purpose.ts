import type { RouteLocationNamedRaw } from 'vue-router'
import { contractPurpose, endedContracts, type ContractPurpose, type DecidedRecord } from '@/approvals/kinds'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { sameId, type Id } from '@/kit/values/ids'

/** The page on which each kind of request is decided, and its query. */
const PAGES: Record<ContractPurpose, { name: string; query: Record<string, string> }> = {
  contract: { name: 'contract_edit', query: { approve_flag: 'true' } },
  cancellation: { name: 'contract_view', query: { approve_flag: 'true' } },
  demerge: { name: 'contract_view', query: { demerger_flag: 'true' } },
}

export const decisionPlace = (id: Id, contract: DecidedRecord): RouteLocationNamedRaw => ({
  ...PAGES[contractPurpose(contract)],
  params: { id },
})

/** The statuses in which authors may still change their own contracts. */
const OWN = new Set(['Contract Incomplete', 'Contract Resubmitted'])

/** Whether the user may edit a contract. Authors may finish their drafts and correct what was sent back. */
export const mayWrite = ({ status, created_by }: { status: string; created_by: Id | null }) =>
  screen_auth('SCN_FMS_CONTRACT', 'edit_screen') ||
  (OWN.has(status) &&
    sameId(created_by, session.number('USER_ID')) &&
    screen_auth('SCN_FMS_CONTRACT', 'add_screen'))

/**
 * Returns why nothing can be requested for a contract now, or an empty string. `isWaiting` is whether
 * approvers still have to decide on an earlier request: its traces stay on the contract after their decision.
 */
export function obstacleOf(contract: DecidedRecord, isWaiting: boolean): string {
  if (endedContracts.has(contract.status)) return 'This contract has ended.'
  const purpose = contractPurpose(contract)
  if (purpose === 'contract') return 'This contract is not approved yet.'
  if (!isWaiting) return ''
  return purpose === 'demerge'
    ? 'Lifts of this contract are waiting to be demerged.'
    : 'This contract is waiting to be cancelled.'
}
