import { isBlank, toId } from '@/kit/values/ids'
import { deductionOf, type Amount, type Bill } from './bill'

const figure = (value: Amount) => Number(value) || 0

interface Owner {
  receipt_id?: number
  contract_details_id?: number
}

/**
 * Returns the allocation of a receipt to its bills as it is saved. A new receipt sends outstanding amounts as
 * strings, later saves send them as numbers.
 */
export const sentBills = (
  bills: readonly Bill[],
  { receipt_id, contract_details_id }: Owner = {},
  outstandingAs: typeof String | typeof Number = Number,
) =>
  bills.map((bill) => ({
    bill_details: {
      receipt_id,
      contract_details_id,
      payment_date: bill.payment_date,
      tcv: figure(bill.total_value),
      total_deduction: deductionOf(bill),
      allocated_amount: figure(bill.allocated_amount),
      receipt_outstanding: isBlank(bill.receipt_outstanding)
        ? null
        : outstandingAs(Number(bill.receipt_outstanding).toFixed(2)),
      tax_id: toId(bill.tax_id),
      tax_percentage: isBlank(bill.tax_percentage) ? null : String(Number(bill.tax_percentage)),
    },
    deduction_details: bill.receipt_deductions.map(({ deduction_amount, deduction_id }) => ({
      deduction_amount: figure(deduction_amount),
      deduction_id: deduction_id ?? null,
      receipt_id,
    })),
  }))
