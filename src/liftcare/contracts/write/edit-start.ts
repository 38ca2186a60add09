import { contractPurpose, endedContracts } from '@/approvals/kinds'
import { readApprovalLevels } from '@/approvals/levels'
import { readQuotation, readQuotationRecord } from '../../quotations/stored-quotation'
import { readAgreementLists, type AgreementLists } from '../../schedules/stored'
import { readTermGroups } from '../../schedules/terms'
import { contractApproval } from '../contract-approval'
import { readContract, type ContractRecord, type LoadedContract } from '../stored-contract'
import { NoContractError } from './contract-page'
import { withMissingRows } from './missing-rows'

/** Returns why a contract can no longer be changed, or an empty string. */
export function lockOf(contract: ContractRecord): string {
  const { status } = contract
  if (endedContracts.has(status)) return 'This contract has ended.'
  if (status === 'Contract Rejected') return 'This contract was rejected. Its lifts are free for a new one.'
  // Bills and receipts depend on it, and its approvers would take the change for a cancellation.
  return contractPurpose(contract) === 'contract' ? '' : 'This contract is in force and stays as it is.'
}

/** Throws if the quotation of a draft is still open: the contracts it replaces may still be in force. */
async function refuseHalfMade({ status, quotation_detail_id: id }: ContractRecord) {
  if (status !== 'Contract Incomplete' || !id) return
  const { status: state, quotation_no } = await readQuotationRecord(id)
  if (state === 'Quotation Approved')
    throw new NoContractError(
      `This contract is not complete yet. Create it from quotation ${quotation_no} again to continue.`,
    )
}

/** Uses the payment choices of the quotation until the contract has its own. */
async function withAgreedPayment(contract: LoadedContract, lists: AgreementLists): Promise<LoadedContract> {
  const { record, answer } = contract
  if (answer.payment_schedule || !record.quotation_detail_id) return contract
  const { payment } = await readQuotation(record.quotation_detail_id, lists)
  return { ...contract, payment }
}

/** Loads everything needed to change a saved contract or to decide on it. */
export async function readEditStart(id: number) {
  const approval = contractApproval(id)
  const [levels, isTurn, offered, [lists, contract]] = await Promise.all([
    readApprovalLevels('Contract'),
    approval.isOpen(),
    readTermGroups('Contract'),
    readAgreementLists().then(async (lists) => {
      const stored = await withAgreedPayment(await readContract(id, lists), lists)
      return [lists, await withMissingRows(stored)] as const
    }),
  ])
  await refuseHalfMade(contract.record)
  return { approval, levels, isTurn, offered, lists, contract }
}
