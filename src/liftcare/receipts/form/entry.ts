import { approvalOpener } from '@/approvals/ask-approvers'
import { isApprovedAtOnce, type ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ExplainedError, FinalError } from '@/kit/requests/save-failure'
import { answerOr, refreshed } from '@/kit/requests/shared-record'
import { dayjs } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import { readListed } from '../../lists/scoped-list'
import { splitOverLifts } from '../bills/bill'
import { sentBills } from '../bills/sent-bills'
import { readApprovedOf, receiptPending } from '../list/receipt-lists'
import { checkDeposit, leftOf, needWithin, payDeposit, type PaidDeposit } from './deposit'
import { shareOut } from './lift-shares'
import { receiptFields, type ReceiptForm } from './receipt'
import { readReceipt } from './stored-receipt'
import type { ReceiptBills } from './use-receipt-bills'

/** Returns today's date by the clock of the server, because that of a device can be wrong. */
export async function serverToday(): Promise<string> {
  const { data } = (await $api.get<{ data: string }>('get_current_date_time')).data
  return dayjs(`${data.slice(0, 19)}Z`).format('YYYY-MM-DD')
}

/**
 * Returns the digits of an instrument number. The same cheque may be entered as "CHQ 881 204" or "881204".
 */
const digitsOf = (instrument: unknown) => String(instrument ?? '').replace(/\D/g, '')

/** Loads the receipts of a contract that are waiting for approval. */
export const readWaiting = async (contract: Id) =>
  listOf<{ id: Id }>(await $api.get(path`/check_receipt_exists/${contract}`))

/**
 * Throws if another receipt for the contract was saved first. Two approvers may book at the same moment, and
 * both receipts would pay the same bills.
 */
async function needFirst(id: number, contract: Id, areBillsOpen: () => Promise<boolean>) {
  const waiting = await refreshed<{ id: Id }[]>([], () => readWaiting(contract))
  if (waiting.some((other) => Number(other.id) < id) || !(await areBillsOpen()))
    throw new FinalError(
      'Another receipt for this contract was booked at the same time. Once it is approved, open this one under "Pending" and send it for approval.',
    )
}

const PENDING = 'Receipts already pending for this Contract'

/**
 * Whether booking a receipt also allocates it to its bills. If there are approvers, the user must be one of
 * them. For other users, the first approval does that.
 */
export function allocatesOnBooking(levels: readonly ApprovalLevel[]): boolean {
  const user = session.number('USER_ID')
  return !levels.length || levels.some(({ users_id }) => users_id.some((id) => sameId(id, user)))
}

interface Booking {
  levels: ApprovalLevel[]
  contract: () => Id | null
  form: ReceiptForm
  bills: ReceiptBills
  /**
   * Loads the bills again, and returns a function that throws if others have paid them since they were shown.
   */
  readBillCheck: () => Promise<() => void>
  /** Whether the bills are still due as shown. */
  areBillsOpen: () => Promise<boolean>
  deposit?: PaidDeposit
}

/** Returns the steps that book a new receipt. A retry only does what is missing. */
export function bookingSteps(booking: Booking): Step[] {
  const { levels, contract, form, bills, readBillCheck, areBillsOpen, deposit } = booking
  const user = session.number('USER_ID')
  const isAllocated = allocatesOnBooking(levels) && !deposit

  const create = createOnce({
    // Only the user's own earlier attempt counts. It is found by its instrument number and its amount.
    known: () => [],
    async find(sent: ReturnType<typeof record>) {
      const waiting = await readListed(receiptPending(), { contract_no_id: [sent.contract_id] })
      return waiting.filter(
        ({ instrument_no, amount_booked }) =>
          instrument_no === sent.instno && hundredths(amount_booked) === hundredths(sent.amt),
      )
    },
    create: async (receipt: ReturnType<typeof record>) =>
      (await $api.post<{ data: { id: number } }>('receipt', { receipt })).data.data,
    change: ({ id }, receipt) => $api.put(path`/receipt/${id}`, { receipt }),
  })
  const record = () => ({
    ...receiptFields(form, contract()),
    status: 'Just Created',
    created_by: user,
    deposit_flag: deposit ? 1 : false,
    ...(isAllocated && {
      excess: bills.excess,
      csr_flag: bills.csr,
      previous_excess: Number(bills.previous) || 0,
      total_excess: bills.total,
    }),
  })

  /** The receipt that the last warning about a repeated instrument number named. */
  let warned: string | undefined
  /** Throws if a new receipt cannot be saved, or may have been booked before. */
  async function checkNew({ instno, amt }: ReturnType<typeof record>) {
    const contract_id = contract()!
    const [waiting, checkBills, approved] = await Promise.all([
      deposit ? [] : readWaiting(contract_id),
      isAllocated ? readBillCheck() : undefined,
      answerOr([], () => readApprovedOf(contract_id)),
      deposit && checkDeposit(deposit),
    ])
    if (waiting.length) throw new FinalError(PENDING)
    checkBills?.()
    // Short numbers, and words such as "Cash", do not identify a payment.
    const digits = digitsOf(instno)
    if (digits.length < 4) return
    const twin = approved.find(
      (one) =>
        one.status !== 'Realization Rejected' &&
        digitsOf(one.instrument_no) === digits &&
        hundredths(one.amount_booked) === hundredths(amt),
    )
    if (!twin || twin.rc_no === warned) return
    warned = twin.rc_no
    throw new ExplainedError(
      `${twin.rc_no} has the same instrument number and amount. Save again to book this one, too.`,
    )
  }

  let id = 0
  const ids = () => ({ receipt_id: id, contract_details_id: Number(contract()) })
  const allocate: Step = {
    failure: 'The receipt is saved, but is not allocated to the bills yet.',
    binds: true,
    sends: () => sentBills(bills.bills),
    isStored: async () => (await readReceipt(id)).isAllocated,
    async run() {
      await needFirst(id, contract()!, areBillsOpen)
      const bill_allocation = sentBills(bills.bills, ids(), String)
      await $api.post('/insert_bill_allocation_add', { bill_allocation })
    },
  }
  const share = shareOut({
    failure: 'The receipt is saved, but its lifts do not show it yet.',
    address: '/multi_insert_lift_allocation_receipt',
    receipt: () => id,
    contract,
    shares: () =>
      isApprovedAtOnce(levels)
        ? bills.bills.flatMap((bill) =>
            splitOverLifts(bill, () => bill.tax_percentage).map((row) => ({
              ...row,
              receipt_id: id,
              contract_detail_id: contract(),
              entity_id: session.number('ENTITY_ID'),
            })),
          )
        : null,
  })
  const open = approvalOpener('Receipt', levels, { once: true })

  return [
    {
      failure: 'The receipt was not saved.',
      sends: record,
      async run(sent) {
        if (deposit) needWithin(leftOf(deposit), form.amount)
        const receipt = sent as ReturnType<typeof record>
        if (!(await create.stored())) await checkNew(receipt)
        id = Number((await create(receipt)).id)
      },
    },
    ...(isAllocated ? [allocate, share] : []),
    ...(deposit ? [payDeposit(deposit, () => form.amount)] : []),
    { failure: 'The receipt is saved, but was not sent for approval.', run: () => open(id) },
  ]
}
