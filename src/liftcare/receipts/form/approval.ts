import { updateRecordStatus, type approvalOf } from '@/frame/approvals/requests'
import { isLastDecision, type Decision } from '@/frame/approvals/rows'
import { $api } from '@/frame/http'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { isBlank, type Id } from '@/kit/values/ids'
import type { StoredDeposit } from '../../contracts/list/deposit-list'
import type { unlessChanged } from '../../schedules/records/overtaken'
import { deductionChanges, deductionOf, splitOverLifts, type Amount } from '../bills/bill'
import { sentBills } from '../bills/sent-bills'
import { correctDeposit } from './deposit'
import { shareOut } from './lift-shares'
import { receiptFields, type ReceiptForm } from './receipt'
import { readReceipt } from './stored-receipt'
import type { ReceiptBills } from './use-receipt-bills'

interface Corrected {
  id: number
  contract: () => Id | null
  form: ReceiptForm
  /** Goes before the first write. */
  unchanged: ReturnType<typeof unlessChanged>
}

interface Approved extends Corrected {
  approval: ReturnType<typeof approvalOf>
  bills: ReceiptBills
  isDeposit: boolean
  /** The deposit, where its last receipt is this one, and the amount that has been taken off it. */
  deposit?: StoredDeposit
  booked: Amount
  /** Whether it lay on its bills when it was read. */
  isLaid: boolean
}

const changedFields = (form: ReceiptForm, contract: Id | null) => ({
  ...receiptFields(form, contract),
  updated_by: session.number('USER_ID'),
})

/** Stores the corrections of a receipt, unless somebody else has changed it since it was read. */
export const correction = ({ id, form, contract, unchanged }: Corrected): Step => ({
  failure: 'The receipt is not saved.',
  sends: () => changedFields(form, contract()),
  async run(receipt) {
    await unchanged.run()
    await $api.put(path`/receipt/${id}`, { receipt })
  },
})

/** What an approval writes: the receipt as the approver leaves it, the decision, and with the last one its lifts. */
export function approvalSteps(options: Approved): Step[] {
  const { id, approval, contract, form, bills, isDeposit, deposit, booked, isLaid } = options
  let decision: Decision | undefined
  const excess = () => ({
    ...{ excess: bills.excess, csr_flag: bills.csr },
    ...{ previous_excess: Number(bills.previous) || 0, total_excess: bills.total },
  })
  const failure = 'The receipt is not laid on its bills, and nothing is decided.'

  const changed: Step = {
    failure,
    sends: () => ({
      bill_allocation_params: bills.bills.map((bill) => ({
        id: bill.receipt_bill_allocation_id,
        allocated_amount: Number(bill.allocated_amount) || 0,
        receipt_outstanding: isBlank(bill.receipt_outstanding) ? null : Number(bill.receipt_outstanding),
        total_deduction: deductionOf(bill),
      })),
      deductions: bills.bills.map(({ receipt_deductions }) => receipt_deductions),
      receipt_params: excess(),
    }),
    async run(sent) {
      const { deductions: _, ...changes } = sent as Record<string, unknown>
      const { bills: stored } = await readReceipt(id)
      const sets = deductionChanges(bills.bills, stored, id)
      await $api.post('/multiUpdate/BillAllocation', { ...changes, ...sets, receipt_id: id })
    },
  }
  const first: Step = {
    failure,
    sends: () => ({
      bill_allocation: sentBills(bills.bills, { receipt_id: id, contract_details_id: Number(contract()) }),
      receipt_params: { ...changedFields(form, contract()), amount: form.amount, ...excess() },
      receipt_id: id,
    }),
    binds: true,
    isStored: async () => (await readReceipt(id)).isLaid,
    async run(sent) {
      await options.unchanged.run()
      const others = listOf(await $api.get(path`/check_receipt_edit_exists/${id}/${contract()!}`))
      if (others.length) throw new FinalError('Receipts already pending for this Contract')
      await $api.post('/insert_bill_allocation', sent)
    },
  }

  const share = shareOut({
    failure: 'The receipt is approved, but its lifts do not show it yet.',
    address: '/multipleInsert/liftAllocationReceipt',
    ...{ receipt: () => id, contract },
    shares: () =>
      decision && isLastDecision(decision)
        ? bills.bills.flatMap((bill) =>
            splitOverLifts(bill, ({ tax_percentage }) => tax_percentage).map((row) => ({
              ...{ ...row, receipt_id: id, contract_detail_id: contract() },
              receipt_bill_allocation_id: isLaid ? bill.receipt_bill_allocation_id : null,
              entity_id: session.number('ENTITY_ID'),
            })),
          )
        : null,
  })

  return [
    ...(isDeposit || isLaid ? [correction(options)] : []),
    ...(isDeposit ? [] : [isLaid ? changed : first]),
    ...(deposit ? [correctDeposit(deposit, booked, () => form.amount)] : []),
    {
      failure: 'The receipt is saved, but your decision is not.',
      binds: true,
      run: async () => (decision = await approval.decide('approve')),
    },
    ...(isDeposit ? [] : [share]),
    {
      failure: 'Your decision is stored, but the receipt does not show it yet.',
      run: () => updateRecordStatus('Receipt', id),
    },
  ]
}
