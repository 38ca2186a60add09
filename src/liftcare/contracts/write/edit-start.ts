import { readApprovalLevels } from '@/approvals/levels'
import { readQuotation, readQuotationRecord } from '../../quotations/stored-quotation'
import { readAgreementLists, type AgreementLists } from '../../schedules/stored'
import { readTermGroups } from '../../schedules/terms'
import { contractApproval } from '../contract-approval'
import { ENDED } from '../purpose'
import { readContract, type ContractRecord, type LoadedContract } from '../stored-contract'
import { NoContractError } from './contract-page'
import { withMissingRows } from './missing-rows'

/** Why nobody changes a contract any more; empty when it can be changed. */
export function lockOf({ status }: ContractRecord): string {
  if (ENDED.has(status)) return 'This contract has ended.'
  if (status === 'Contract Rejected') return 'This contract was rejected. Its lifts are free for a new one.'
  // Bills and receipts build on it, and its approvers would take the change for a cancellation.
  return status === 'Contract Approved' ? 'This contract is in force and stays as it is.' : ''
}

/** Where its quotation is still open, a contract was only begun: the earlier ones that it replaces may still run. */
async function refuseHalfMade({ status, quotation_detail_id: id }: ContractRecord) {
  if (status !== 'Contract Incomplete' || !id) return
  const { status: state, quotation_no } = await readQuotationRecord(id)
  if (state === 'Quotation Approved')
    throw new NoContractError(
      `This contract is not complete yet. Create it from quotation ${quotation_no} again to continue.`,
    )
}

/** Until its payments are stored, a contract that was begun from a quotation is paid as was agreed on there. */
async function withAgreedPayment(contract: LoadedContract, lists: AgreementLists): Promise<LoadedContract> {
  const { record, answer } = contract
  if (answer.payment_schedule || !record.quotation_detail_id) return contract
  const { payment } = await readQuotation(record.quotation_detail_id, lists)
  return { ...contract, payment }
}

/** Everything that a page needs on which a stored contract is changed or decided on. */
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
