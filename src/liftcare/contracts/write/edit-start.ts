import { contractPurpose, endedContracts } from '@/approvals/kinds'
import { readApprovalLevels } from '@/approvals/levels'
import { sameId } from '@/kit/values/ids'
import { readQuotation, readStoredQuotation } from '../../quotations/stored-quotation'
import type { LiftEntry } from '../../schedules/lift-entry'
import { readAgreementLists, type AgreementLists } from '../../schedules/stored'
import { droppedTerms, readTermGroups, withTerms, wordedLike } from '../../schedules/terms'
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

/**
 * Returns the quotation of a draft, with its terms, because a draft has none of its own. Throws if the
 * quotation is still open: the contracts it replaces may still be in force.
 */
async function readDraftQuotation({ status, quotation_detail_id: id }: ContractRecord) {
  if (status !== 'Contract Incomplete' || !id) return undefined
  const { data, terms } = await readStoredQuotation(id)
  if (data.status === 'Quotation Approved')
    throw new NoContractError(
      `This contract is not complete yet. Create it from quotation ${data.quotation_no} again to continue.`,
    )
  return { record: data, terms: withTerms(terms ?? []) }
}

/**
 * Uses the periods and the payment choices of the quotation until the contract has its own. The page on which
 * a draft was created may have been closed before they were saved.
 */
async function withAgreed(contract: LoadedContract, lists: AgreementLists): Promise<LoadedContract> {
  const { record, answer, lifts } = contract
  const lacksPeriods = record.status === 'Contract Incomplete' && !answer.amc_period.length
  if (!record.quotation_detail_id || (answer.payment_schedule && !lacksPeriods)) return contract
  const quotation = await readQuotation(record.quotation_detail_id, lists)
  const agreed = (lift: LiftEntry) => quotation.lifts.find(({ lift_id }) => sameId(lift_id, lift.lift_id))
  return {
    ...contract,
    lifts: lacksPeriods
      ? lifts.map((lift) => ({ ...lift, ...agreed(lift), payment_table_dataset: [] }))
      : lifts,
    payment: answer.payment_schedule ? contract.payment : quotation.payment,
  }
}

/** Loads everything needed to change a saved contract or to decide on it. */
export async function readEditStart(id: number) {
  const approval = contractApproval(id)
  const [levels, isTurn, offered, [lists, contract]] = await Promise.all([
    readApprovalLevels('Contract'),
    approval.isOpen(),
    readTermGroups('Contract'),
    readAgreementLists().then(async (lists) => {
      const stored = await withAgreed(await readContract(id, lists), lists)
      return [lists, await withMissingRows(stored)] as const
    }),
  ])
  const quotation = await readDraftQuotation(contract.record)
  const quoted = wordedLike(quotation?.terms ?? [], offered)
  const dropped = droppedTerms(quotation?.terms ?? [], quoted)
  return { approval, levels, isTurn, offered, quotation: quotation?.record, quoted, dropped, lists, contract }
}
