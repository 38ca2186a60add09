import { approvalOf } from '@/approvals/decide'
import type { ContractPurpose } from '@/approvals/kinds'
import { readNames } from '../../approvals/names'
import { refusalOf, type Refusal } from '../../approvals/refusal'
import { readListed } from '../../lists/scoped-list'
import { contractReject, contractResubmit } from '../list/contract-lists'
import type { ContractRecord } from '../stored-contract'

const REQUESTS: Record<ContractPurpose, string> = {
  contract: 'Request Rejected',
  cancellation: 'Cancellation Rejected',
  demerge: 'Demerge Rejected',
}

function ofContract(contract: ContractRecord) {
  const isRejected = contract.status === 'Contract Rejected'
  const list = isRejected ? contractReject() : contractResubmit()
  return refusalOf(contract, isRejected, () => readListed(list, { contract_no_id: [contract.id] }))
}

/** Returns the latest request for a contract in force, if the approvers rejected it. */
async function ofRequest(id: number): Promise<Refusal | undefined> {
  const row = await approvalOf('Contract', id)
    .readRejected()
    .catch(() => undefined)
  if (!row) return
  const [by] = await readNames([row.approved_by])
  return { status: REQUESTS[row.purpose ?? 'contract'], by, on: row.approved_on }
}

export async function readRefusal(contract: ContractRecord): Promise<Refusal | undefined> {
  const { id, status } = contract
  if (status === 'Contract Rejected' || status === 'Contract Resubmitted') return ofContract(contract)
  return status === 'Contract Approved' ? ofRequest(id) : undefined
}
