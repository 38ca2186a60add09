import { contractPurpose } from '@/approvals/kinds'
import { contractApproval } from '../contract-approval'
import { readContractRecord } from '../stored-contract'
import { dropOutstanding, orWarn } from './outstanding'

/**
 * Checks whether an earlier approval of a new contract has saved what its lifts owe, and returns a function that
 * removes these amounts after a rejection. Call this before the contract is rejected.
 */
export async function readRefusedOutstanding(id: number) {
  const contract = await readContractRecord(id)
  if (contractPurpose(contract) !== 'contract') return undefined
  if (!(await contractApproval(id).followsOthers(contract.created_by ?? 0))) return undefined
  return () => orWarn(() => dropOutstanding(contract.lift_ids.map((lift_id) => ({ lift_id }))))
}
