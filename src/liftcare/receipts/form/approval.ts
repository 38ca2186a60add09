import type { approvalOf } from '@/approvals/decide'
import { updateRecordStatus } from '@/approvals/record-status'
import { isLastDecision, type Decision } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import type { StoredDeposit } from '../../contracts/list/deposit-list'
import type { Amount } from '../bills/bill'
import { firstAllocation, liftsPaid, otherAllocation, type BookedReceipt } from './allocation'
import { correctDeposit, withinDeposit } from './deposit'
import { changedFields } from './receipt'

interface Approved extends BookedReceipt {
  approval: ReturnType<typeof approvalOf>
  isDeposit: boolean
  /** The deposit, if this is its latest receipt, and the amount with which the receipt was booked. */
  deposit?: StoredDeposit
  booked: Amount
}

/** Saves the corrections to a receipt, unless someone else has changed it since it was loaded. */
export const correction = ({ id, form, contract, unchanged }: BookedReceipt): Step => ({
  failure: 'The receipt was not saved.',
  sends: () => changedFields(form, contract()),
  async run(receipt) {
    await unchanged.run()
    await $api.put(path`/receipt/${id}`, { receipt })
  },
})

/**
 * Returns the steps of an approval. They save the corrected receipt, then the decision and, after the last
 * approval, what each lift has paid.
 */
export function approvalSteps(options: Approved): Step[] {
  const { id, approval, form, isDeposit, deposit, booked, isAllocated } = options
  let decision: Decision | undefined
  const share = liftsPaid(options, () => Boolean(decision && isLastDecision(decision)))

  return [
    { failure: 'Nothing was decided.', run: () => approval.needTurn() },
    ...(deposit ? [withinDeposit(deposit, booked, () => form.amount)] : []),
    ...(isDeposit || isAllocated ? [correction(options)] : []),
    ...(isDeposit ? [] : [isAllocated ? otherAllocation(options) : firstAllocation(options)]),
    ...(deposit ? [correctDeposit(deposit, booked, () => form.amount)] : []),
    {
      failure: 'The receipt is saved, but your decision is not.',
      binds: true,
      run: async () => (decision = await approval.decide('approve')),
    },
    ...(isDeposit ? [] : [share]),
    {
      failure: 'Your decision is saved, but the receipt does not show it yet.',
      run: () => updateRecordStatus('Receipt', id),
    },
  ]
}
