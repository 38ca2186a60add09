import { shortAmount } from '@/kit/values/amounts'
import type { GridColumn } from '@/kit/grids/grid-columns'
import { shownDate } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'
import { allocationTotals, type Amount, type Bill, type Deduction } from './bill'

type BillColumn = GridColumn<Bill, Deduction>

const money = (value: 'total_value' | 'allocated_amount', text: string): BillColumn => ({
  value,
  text,
  spans: true,
  align: 'end' as const,
  shows: (_, bill) => shortAmount(bill[value]),
  sorts: (bill) => numberIn(bill[value]),
})

/** Returns an amount as a number, or null if it is missing. */
const numberIn = (amount: Amount) => (isBlank(amount) ? null : Number(amount))

/** Returns the columns for the bills of a receipt, with the given columns for deductions among them. */
export const allocationColumns = (
  bills: () => readonly Bill[],
  deductions: readonly BillColumn[],
): BillColumn[] => [
  {
    value: 'sno',
    text: 'S.no',
    spans: true,
    shows: (_, bill) => bills().indexOf(bill) + 1,
    sorts: (bill) => bills().indexOf(bill),
  },
  {
    value: 'payment_date',
    text: 'Bill Date',
    spans: true,
    names: true,
    shows: (_, bill) => shownDate(bill.payment_date) || '-',
    sorts: (bill) => bill.payment_date,
  },
  money('total_value', 'TCV'),
  ...deductions,
  money('allocated_amount', 'Allocation'),
  {
    value: 'receipt_outstanding',
    text: 'Outstanding',
    spans: true,
    align: 'end',
    shows: (_, bill) => (isBlank(bill.receipt_outstanding) ? '-' : shortAmount(bill.receipt_outstanding)),
    sorts: (bill) => numberIn(bill.receipt_outstanding),
  },
]

/** The excess of earlier receipts, that of this one, and the total. */
export interface Excess {
  previous?: Amount
  excess?: Amount
  total?: Amount
}

/** Returns the totals shown below the bills. */
export function allocationFacts(bills: readonly Bill[], { previous, excess, total }: Excess) {
  const sums = allocationTotals(bills)
  const orDash = (value: Amount | undefined) => (Number(value) ? shortAmount(value) : '-')
  return [
    { label: 'Total TCV', text: shortAmount(sums.total) },
    { label: 'Total Deductions', text: shortAmount(sums.deducted) },
    { label: 'Total Allocation', text: shortAmount(sums.allocated) },
    { label: 'Previous Excess', text: orDash(previous) },
    { label: 'Excess', text: orDash(excess) },
    { label: 'Total Excess', text: orDash(total) },
  ]
}
