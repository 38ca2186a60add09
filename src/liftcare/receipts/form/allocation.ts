import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { isBlank, type Id } from '@/kit/values/ids'
import type { unlessChanged } from '../../schedules/records/overtaken'
import { deductionChanges, deductionOf, splitOverLifts } from '../bills/bill'
import { sentBills } from '../bills/sent-bills'
import { shareOut } from './lift-shares'
import { changedFields, type ReceiptForm } from './receipt'
import { readReceipt } from './stored-receipt'
import type { ReceiptBills } from './use-receipt-bills'

/** A saved receipt with the changes made on its page. */
export interface BookedReceipt {
  id: number
  contract: () => Id | null
  form: ReceiptForm
  bills: ReceiptBills
  /** Whether the receipt was already allocated to its bills when it was loaded. */
  isAllocated: boolean
  /** Stops the first save if someone else has changed the receipt. */
  unchanged: ReturnType<typeof unlessChanged>
}

const excessOf = (bills: ReceiptBills) => ({
  excess: bills.excess,
  csr_flag: bills.csr,
  previous_excess: Number(bills.previous) || 0,
  total_excess: bills.total,
})

const NOT_ALLOCATED = 'The receipt was not allocated to its bills, and nothing was decided.'

interface OtherReceipt {
  id: Id
}

/**
 * Allocates a receipt to its bills if that was not done when it was booked. Stops if `goBefore` says that
 * other receipts of the contract come first.
 */
export const firstAllocation = (
  { id, contract, form, bills, unchanged }: BookedReceipt,
  goBefore = async (pending: readonly OtherReceipt[]) => pending.length > 0,
): Step => ({
  failure: NOT_ALLOCATED,
  sends: () => ({
    bill_allocation: sentBills(bills.bills, { receipt_id: id, contract_details_id: Number(contract()) }),
    receipt_params: { ...changedFields(form, contract()), amount: form.amount, ...excessOf(bills) },
    receipt_id: id,
  }),
  binds: true,
  isStored: async () => (await readReceipt(id)).isAllocated,
  async run(sent) {
    await unchanged.run()
    const address = path`/check_receipt_edit_exists/${id}/${contract()!}`
    if (await goBefore(listOf<OtherReceipt>(await $api.get(address))))
      throw new FinalError('Receipts already pending for this Contract')
    await $api.post('/insert_bill_allocation', sent)
  },
})

/** Replaces the saved allocation of a receipt. */
export const otherAllocation = ({ id, bills }: BookedReceipt): Step => ({
  failure: NOT_ALLOCATED,
  sends: () => ({
    bill_allocation_params: bills.bills.map((bill) => ({
      id: bill.receipt_bill_allocation_id,
      allocated_amount: Number(bill.allocated_amount) || 0,
      receipt_outstanding: isBlank(bill.receipt_outstanding) ? null : Number(bill.receipt_outstanding),
      total_deduction: deductionOf(bill),
    })),
    deductions: bills.bills.map(({ receipt_deductions }) => receipt_deductions),
    receipt_params: excessOf(bills),
  }),
  async run(sent) {
    const { deductions: _, ...changes } = sent as Record<string, unknown>
    const { bills: stored } = await readReceipt(id)
    const sets = deductionChanges(bills.bills, stored, id)
    await $api.post('/multiUpdate/BillAllocation', { ...changes, ...sets, receipt_id: id })
  },
})

/** Splits a receipt among the lifts of its bills once it needs no more approvals. */
export const liftsPaid = (
  { id, contract, bills, isAllocated }: BookedReceipt,
  isApproved: () => boolean,
): Step =>
  shareOut({
    failure: 'The receipt is approved, but its lifts do not show it yet.',
    address: '/multipleInsert/liftAllocationReceipt',
    receipt: () => id,
    contract,
    shares: () =>
      isApproved()
        ? bills.bills.flatMap((bill) =>
            splitOverLifts(bill, ({ tax_percentage }) => tax_percentage).map((row) => ({
              ...row,
              receipt_id: id,
              contract_detail_id: contract(),
              receipt_bill_allocation_id: isAllocated ? bill.receipt_bill_allocation_id : null,
              entity_id: session.number('ENTITY_ID'),
            })),
          )
        : null,
  })
