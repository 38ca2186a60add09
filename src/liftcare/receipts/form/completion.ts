import { approvalOpener } from '@/approvals/ask-approvers'
import { approvalOf } from '@/approvals/decide'
import { readApprovalLevels } from '@/approvals/levels'
import { areUnavailable } from '@/approvals/read-rows'
import { updateRecordStatus } from '@/approvals/record-status'
import { isApprovedAtOnce } from '@/approvals/rows'
import type { Step } from '@/kit/requests/chain'
import { answerOr } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { depositRow } from '../../contracts/list/deposit-list'
import { readListed } from '../../lists/scoped-list'
import { unlessChanged } from '../../schedules/records/overtaken'
import { receiptPending, receiptToBeApproved } from '../list/receipt-lists'
import { firstAllocation, liftsPaid, type BookedReceipt } from './allocation'
import { payDeposit, readDepositOf } from './deposit'
import { allocatesOnBooking } from './entry'
import { readPaidDeposit } from './paid-deposit'
import { formOfReceipt, readReceipt, withEarlierExcess } from './stored-receipt'
import { useReceiptBills, type ReceiptBills } from './use-receipt-bills'

/** What is still to be done for a receipt, and the labels and messages that its page shows for it. */
export interface Left {
  /** The warning. Missing if the receipt may be complete. */
  text?: string
  button: string
  done: string
  /** What the user has to consider before continuing. */
  doubt?: string
  begin(id: number): Promise<Rest>
}

interface Rest {
  steps: Step[]
  /** The bills, if the receipt is to be allocated to them now. Their deductions have to be entered again. */
  bills?: ReceiptBills
}

/** The booking was interrupted after the receipt was saved, so no one was asked to approve it. */
const UNASKED: Left = {
  text: 'This receipt has not been sent for approval yet.',
  button: 'Send for approval',
  done: 'The receipt has been sent for approval.',
  begin: restOfBooking,
}

/** The server does not say who was asked. */
const UNCLEAR: Left = {
  ...UNASKED,
  text: undefined,
  doubt:
    'If its approvers have already been asked, they will be asked again. Any approvals so far will be lost.',
}

/** The last approval was interrupted before the lifts showed what they have paid. */
const UNFINISHED: Left = {
  text: 'Everyone has approved this receipt, but its lifts do not show it yet.',
  button: 'Complete',
  done: 'The receipt has been approved.',
  begin: restOfApproval,
}

/** The rejection was interrupted before the receipt showed it. */
const REJECTED: Left = {
  text: 'This receipt was rejected, but does not show it yet.',
  button: 'Complete',
  done: 'The receipt has been rejected.',
  begin: restOfRejection,
}

/**
 * Whether the list of receipts to be approved shows who has to decide on this one. It may lack those that are
 * waiting for other users.
 */
const isAskedFor = (id: number, words: Record<string, unknown>) =>
  answerOr(false, async () =>
    (await readListed(receiptToBeApproved(), words)).some(
      (receipt) => sameId(receipt.id, id) && Boolean(receipt.open_approved_users?.length),
    ),
  )

async function findLeft(id: number, contract?: Id | null): Promise<Left | null> {
  const approval = approvalOf('Receipt', id)
  const asked = await Promise.all([approval.hasRows(), approval.isWaiting()]).catch((error: unknown) => {
    if (!areUnavailable(error)) throw error
  })
  // Without these rows, the user's inbox may still show that it is their turn.
  if (asked ? asked[1] : await approval.isOpen()) return null
  const words = contract ? { contract_no_id: [contract] } : {}
  const pending = await readListed(receiptPending(), words)
  if (!pending.some((receipt) => sameId(receipt.id, id))) return null
  if (!asked) return (await isAskedFor(id, words)) ? null : UNCLEAR
  if (!asked[0]) return UNASKED
  return (await approval.readRejected()) ? REJECTED : UNFINISHED
}

/** Returns what is still to be done for a receipt, or null if there is nothing or the check fails. */
export const readLeft = (id: number, contract?: Id | null) => answerOr(null, () => findLeft(id, contract))

/**
 * Whether one of the pending receipts is allocated to its bills, and so has to be decided on first. Receipts
 * that are not allocated do not count, because two of them would wait for each other.
 */
const isAnyAllocated = async (pending: readonly { id: Id }[]) =>
  (await Promise.all(pending.map(({ id }) => readReceipt(id)))).some(({ isAllocated }) => isAllocated)

async function readBooked(id: number) {
  const { receipt, isAllocated, bills: read } = await withEarlierExcess(id, await readReceipt(id))
  const form = formOfReceipt(receipt)
  const bills = useReceiptBills()
  const left = { previous: receipt.previous_excess_amount, excess: receipt.current_excess_amount }
  bills.take(read, left, form.amount)
  bills.csr = receipt.csr_flag
  if (!isAllocated) bills.allocate(form.amount)
  const contract = () => receipt.cont_id
  const unchanged = unlessChanged(async () => (await findLeft(id, receipt.cont_id))?.begin !== restOfBooking)
  return { receipt, booked: { id, form, bills, isAllocated, contract, unchanged } }
}

/** Splits a receipt among its lifts, unless the interrupted attempt has already done that. */
function shareOnce(booked: BookedReceipt, isApproved: () => boolean): Step {
  const share = liftsPaid(booked, isApproved)
  return { ...share, run: async (sent) => (await share.isStored!(sent)) || share.run(sent) }
}

async function restOfApproval(id: number): Promise<Rest> {
  const { receipt, booked } = await readBooked(id)
  const steps = [
    ...(receipt.deposit_flag ? [] : [shareOnce(booked, () => true)]),
    { failure: 'The receipt does not show its approval yet.', run: () => updateRecordStatus('Receipt', id) },
  ]
  return { steps }
}

async function restOfRejection(id: number): Promise<Rest> {
  const approval = approvalOf('Receipt', id, { readRelease: () => readPaidDeposit(id) })
  const steps = [
    // Someone else may have completed it. Its deposit must not become due twice.
    unlessChanged(async () => (await findLeft(id))?.begin !== restOfRejection),
    { failure: 'The rejection is not complete yet.', run: () => approval.finishRejection() },
  ]
  return { steps }
}

async function restOfBooking(id: number): Promise<Rest> {
  const [levels, { receipt, booked }] = await Promise.all([readApprovalLevels('Receipt'), readBooked(id)])
  const { form, isAllocated } = booked
  const deposit = receipt.deposit_flag ? await readDepositOf(id) : undefined
  const open = approvalOpener('Receipt', levels, { once: true, mayBeSaved: true })
  const paysBills = allocatesOnBooking(levels) && !receipt.deposit_flag
  const isDue = paysBills && !isAllocated
  const steps = [
    ...(isDue ? [firstAllocation(booked, isAnyAllocated)] : []),
    ...(paysBills ? [shareOnce(booked, () => isApprovedAtOnce(levels))] : []),
    ...(deposit && isBlank(deposit.pending_amount)
      ? [
          payDeposit(
            { id: deposit.deposit_id, full: depositRow(deposit).amount, pending: null },
            () => form.amount,
          ),
        ]
      : []),
    { failure: 'The receipt was not sent for approval.', run: () => open(id) },
  ]
  return { steps, ...(isDue && { bills: booked.bills }) }
}
