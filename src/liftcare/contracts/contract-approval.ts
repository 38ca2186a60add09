import { approvalOf, type DecisionOptions } from '@/approvals/decide'
import { readOpenUsers } from '../approvals/open-users'
import { contractToBeApproved } from './list/contract-lists'
import { readContractRecord } from './stored-contract'

/** Returns what the signed-in user may decide on a contract, or on a request to cancel or demerge it. */
export const contractApproval = (id: number, more: Pick<DecisionOptions, 'askedLater'> = {}) =>
  approvalOf('Contract', id, {
    ...more,
    readOpenUsers: () => readOpenUsers(contractToBeApproved(), id, { contract_no_id: [id] }),
    readRecord: () => readContractRecord(id),
  })
