import { approvalOf, approvalOpener, readApprovalLevels } from '@/frame/approvals/requests'
import type { Step } from '@/kit/requests/chain'
import { secondLook } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { depositRow } from '../../contracts/list/deposit-list'
import { readListed } from '../../lists/scoped-list'
import { unlessChanged } from '../../schedules/records/overtaken'
import { receiptPending } from '../list/receipt-lists'
import { firstAllocation, liftsPaid } from './allocation'
import { payDeposit, readDepositOf } from './deposit'
import { isApprovedAtOnce, laysBills } from './entry'
import { formOfReceipt, readReceipt } from './stored-receipt'
import { useReceiptBills } from './use-receipt-bills'

async function wasSent(id: number, contract?: Id | null): Promise<boolean> {
  if (await approvalOf('Receipt', id).hasRows()) return true
  const waiting = await readListed(receiptPending(), contract ? { contract_no_id: [contract] } : {})
  return !waiting.some((receipt) => sameId(receipt.id, id))
}

/**
 * A booking can break off once the receipt is stored: its contract waits for an approval that nobody is asked for. Where
 * nobody says who was asked, it counts as whole.
 */
export async function isUnsent(id: number, contract?: Id | null): Promise<boolean> {
  const { isSent } = await secondLook({ isSent: true }, async () => ({ isSent: await wasSent(id, contract) }))
  return !isSent
}

/** One that lies on its bills is decided on first. Two that do not would wait for each other. */
const areLaid = async (pending: readonly { id: Id }[]) =>
  (await Promise.all(pending.map(({ id }) => readReceipt(id)))).some(({ isLaid }) => isLaid)

/** Does the rest of such a booking. */
export async function completionSteps(id: number): Promise<Step[]> {
  const [levels, { receipt, isLaid, bills: read }] = await Promise.all([
    readApprovalLevels('Receipt'),
    readReceipt(id),
  ])
  const form = formOfReceipt(receipt)
  const bills = useReceiptBills()
  const left = { previous: receipt.previous_excess_amount, excess: receipt.current_excess_amount }
  bills.take(read, left, form.amount)
  bills.csr = Boolean(receipt.csr_flag)
  if (!isLaid) bills.lay(form.amount)
  const booked = {
    id,
    form,
    bills,
    isLaid,
    contract: () => receipt.cont_id,
    unchanged: unlessChanged(() => wasSent(id, receipt.cont_id)),
  }
  const share = liftsPaid(booked, () => isApprovedAtOnce(levels))
  const deposit = receipt.deposit_flag ? await readDepositOf(id) : undefined
  const open = approvalOpener('Receipt', levels, { once: true, perhapsSent: true })
  return [
    ...(laysBills(levels) && !receipt.deposit_flag
      ? [
          ...(isLaid ? [] : [firstAllocation(booked, areLaid)]),
          // The first try may have come that far.
          { ...share, run: async (sent: unknown) => (await share.isStored!(sent)) || share.run(sent) },
        ]
      : []),
    ...(deposit && isBlank(deposit.pending_amount)
      ? [
          payDeposit(
            { id: deposit.deposit_id, full: depositRow(deposit).amount, pending: null },
            () => form.amount,
          ),
        ]
      : []),
    { failure: 'Nobody is asked to approve the receipt yet.', run: () => open(id) },
  ]
}
