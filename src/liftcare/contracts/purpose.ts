import type { RouteLocationNamedRaw } from 'vue-router'
import { contractPurpose, type ContractPurpose, type DecidedRecord } from '@/frame/approvals/kinds'
import type { Id } from '@/kit/values/ids'

interface Contract extends DecidedRecord {
  /** Lists say it themselves. */
  approval_purpose?: ContractPurpose | null
}

/** Where each request to the approvers of a contract is decided on, and what that page is told. */
const PAGES: Record<ContractPurpose, { name: string; query: Record<string, string> }> = {
  contract: { name: 'contract_edit', query: { flag: 'true', approve_flag: 'true' } },
  cancellation: { name: 'contract_view', query: { approve_flag: 'true' } },
  demerge: { name: 'contract_view', query: { demerger_flag: 'true' } },
}

export const decisionPlace = (id: Id, contract: Contract): RouteLocationNamedRaw => ({
  ...PAGES[contract.approval_purpose ?? contractPurpose(contract)],
  params: { id },
})
