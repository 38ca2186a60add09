import type { RouteLocationNamedRaw } from 'vue-router'
import type { Id } from '@/kit/values/ids'

/** What the approvers of a contract are asked for; only one of these waits at a time. */
export type Purpose = 'contract' | 'cancellation' | 'demerge'

interface Contract {
  status: string
  /** The lifts that are about to leave it. */
  new_demerged_ids?: readonly Id[] | null
  /** Lists say it themselves. */
  approval_purpose?: Purpose | null
}

/** A request that was refused leaves its flag in the contract, so that says nothing. */
export function purposeOf({ approval_purpose, status, new_demerged_ids }: Contract): Purpose {
  if (approval_purpose) return approval_purpose
  if (status !== 'Contract Approved') return 'contract'
  return new_demerged_ids?.length ? 'demerge' : 'cancellation'
}

/** Where each of them is decided on, and what that page is told. */
const PAGES: Record<Purpose, { name: string; query: Record<string, string> }> = {
  contract: { name: 'contract_edit', query: { flag: 'true', approve_flag: 'true' } },
  cancellation: { name: 'contract_view', query: { approve_flag: 'true' } },
  demerge: { name: 'contract_view', query: { demerger_flag: 'true' } },
}

export const decisionPlace = (id: Id, contract: Contract): RouteLocationNamedRaw => ({
  ...PAGES[purposeOf(contract)],
  params: { id },
})
