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
  /** The deposit, where its last receipt is this one, and the amount that has been taken off it. */
  deposit?: StoredDeposit
  booked: Amount
}

/** Stores the corrections of a receipt, unless somebody else has changed it since it was read. */
export const correction = ({ id, form, contract, unchanged }: BookedReceipt): Step => ({
  failure: 'The receipt was not saved.',
  sends: () => changedFields(form, contract()),
  async run(receipt) {
    await unchanged.run()
    await $api.put(path`/receipt/${id}`, { receipt })
  },
})

/** What an approval writes: the receipt as the approver leaves it, the decision, and with the last one its lifts. */
export function approvalSteps(options: Approved): Step[] {
  const { id, approval, form, isDeposit, deposit, booked, isLaid } = options
  let decision: Decision | undefined
  const share = liftsPaid(options, () => Boolean(decision && isLastDecision(decision)))

  return [
    { failure: 'Nothing was decided.', run: () => approval.needTurn() },
    ...(deposit ? [withinDeposit(deposit, booked, () => form.amount)] : []),
    ...(isDeposit || isLaid ? [correction(options)] : []),
    ...(isDeposit ? [] : [isLaid ? otherAllocation(options) : firstAllocation(options)]),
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
