import dayjs from 'dayjs'
import { actingUser, approvalOpener } from '@/frame/approvals/requests'
import { openingRows, type ApprovalLevel } from '@/frame/approvals/rows'
import { $api } from '@/frame/http'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import { isReceiptDue, readListedDeposit } from '../../contracts/list/deposit-list'
import { readListed } from '../../lists/scoped-list'
import { openBills, pendingDeposit, splitOverLifts, type Amount, type Bill } from '../bills/bill'
import { sentBills } from '../bills/sent-bills'
import { receiptPending } from '../list/receipt-lists'
import { receiptFields, type ReceiptForm } from './receipt'
import { readReceipt } from './stored-receipt'
import type { ReceiptBills } from './use-receipt-bills'

/** The deposit that a receipt pays, when it pays one. */
export interface PaidDeposit {
  id: Id
  full: Amount
  pending: Amount
}

/** The open bills of a contract, and what earlier receipts have left over. */
export async function readOpenBills(contract_id: Id): Promise<{ bills: Bill[]; previous: Amount }> {
  const earlier = (await $api.get(path`/get_exist_flag_data/${contract_id}`)).data.data.receipt_id
  const hasEarlier = !isBlank(earlier)
  const params = { contract_id, exist_data_flag: hasEarlier, previous_receipt_id: earlier || 0 }
  const { data } = await $api.get('/get_receipt_allocation_data', { params })
  return { bills: openBills(data, hasEarlier), previous: data.val?.excess ?? 0 }
}

/** Today by the clock of the server: that of a device can be wrong. */
export async function serverToday(): Promise<string> {
  const { data } = (await $api.get<{ data: string }>('get_current_date_time')).data
  return dayjs(`${data.slice(0, 19)}Z`).format('YYYY-MM-DD')
}

/** A page that was left open, or opened once more, does not know what else has been paid of its deposit. */
async function checkDeposit({ id, pending }: PaidDeposit) {
  const now = await readListedDeposit(id)
  if (!now || !isReceiptDue(now) || hundredths(now.pending_amount) !== hundredths(pending))
    throw new FinalError(
      'Another receipt of this deposit has been booked meanwhile. Open it again from the list of deposits.',
    )
}

const PENDING = 'Receipts already pending for this Contract'

/** Approvers lay what they book on its bills; for all others the first approval does. */
export function laysBills(levels: readonly ApprovalLevel[]): boolean {
  const user = session.number('USER_ID')
  return !levels.length || levels.some(({ users_id }) => users_id.some((id) => sameId(id, user)))
}

interface Booking {
  levels: ApprovalLevel[]
  contract: () => Id | null
  form: ReceiptForm
  bills: ReceiptBills
  deposit?: PaidDeposit
}

/** What a new receipt writes, one after the other; whatever fails is made up for by the next press. */
export function bookingSteps({ levels, contract, form, bills, deposit }: Booking): Step[] {
  const user = session.number('USER_ID')
  const isLaid = laysBills(levels) && !deposit

  const create = createOnce({
    // Only the own first try counts, and it is told apart by its instrument.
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
    ...{ status: 'Just Created', created_by: user, deposit_flag: deposit ? 1 : false },
    ...(isLaid && {
      excess: bills.excess,
      csr_flag: bills.csr,
      previous_excess: Number(bills.previous) || 0,
      total_excess: bills.total,
    }),
  })

  let id = 0
  const isLast = () =>
    openingRows(levels, id, actingUser()).every(({ approved_status }) => approved_status === 'Approved')
  const ids = () => ({ receipt_id: id, contract_details_id: Number(contract()) })
  const open = approvalOpener('Receipt', levels)

  return [
    {
      failure: 'The receipt is not saved.',
      sends: record,
      async run(sent) {
        if (!(await create.stored())) {
          if (deposit) await checkDeposit(deposit)
          else if (listOf(await $api.get(path`/check_receipt_exists/${contract()!}`)).length)
            throw new FinalError(PENDING)
        }
        id = Number((await create(sent as ReturnType<typeof record>)).id)
      },
    },
    {
      failure: 'The receipt is saved, but it is not laid on the bills yet.',
      sends: () => isLaid && sentBills(bills.bills),
      isStored: async () => isLaid && (await readReceipt(id)).isLaid,
      run: () =>
        isLaid &&
        $api.post('/insert_bill_allocation_add', { bill_allocation: sentBills(bills.bills, ids(), String) }),
    },
    {
      failure: 'The receipt is saved, but its lifts do not show it yet.',
      run() {
        if (!isLaid || !isLast()) return
        const receipt_lift_allocation = bills.bills.flatMap((bill) =>
          splitOverLifts(bill, () => bill.tax_percentage).map((row) => ({
            ...row,
            ...{ receipt_id: id, contract_detail_id: contract(), entity_id: session.number('ENTITY_ID') },
          })),
        )
        return $api.post('/multi_insert_lift_allocation_receipt', { receipt_lift_allocation, receipt_id: id })
      },
    },
    {
      failure: 'The receipt is saved, but its deposit still shows the old amount.',
      run() {
        const pending_amount = deposit && pendingDeposit(deposit.full, deposit.pending, form.amount)
        return (
          !isBlank(pending_amount) &&
          $api.put(path`/update_deposit_data/${deposit!.id}`, { deposits: { pending_amount } })
        )
      },
    },
    { failure: 'The receipt is saved, but was not sent for approval.', run: () => open(id) },
  ]
}
