import { storedDate, shownDate } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { hundredths, sumOf } from '@/kit/values/money'

/** The server sends amounts as strings and as numbers. */
export type Amount = string | number | null

export interface Deduction {
  id?: Id
  deduction_id: Id | null
  deduction_amount: Amount
  deduction_name?: string | null
  /** Set if the user has removed a saved row. The row stays here until the removal is saved. */
  delete_flag?: boolean
}

/** What is still due for one lift on a bill. */
export interface LiftDue {
  lift_id: number
  payment_date: string
  basic_value: Amount
  tax_amount: Amount
  total_value: Amount
  tax_percentage?: Amount
}

/** A payment due under a contract, and the part of a receipt that is allocated to it. */
export interface Bill {
  payment_date: string
  total_value: Amount
  allocated_amount: Amount
  receipt_outstanding: Amount
  tax_id: Id | null
  tax_percentage: Amount
  receipt_deductions: Deduction[]
  lifts: LiftDue[]
  receipt_bill_allocation_id?: number
}

export interface StoredBill extends Omit<Bill, 'receipt_deductions' | 'lifts'> {
  receipt_deductions: Deduction[] | null
  lift_wise_dataset?: LiftDue[]
  lift_set?: LiftDue[]
}

export const newDeduction = (): Deduction => ({ deduction_id: null, deduction_amount: 0, delete_flag: false })

/** Returns a bill in the form that pages use, with at least one row for deductions. */
export function billOf({ lift_set, lift_wise_dataset, receipt_deductions, ...bill }: StoredBill): Bill {
  return {
    ...bill,
    payment_date: storedDate(shownDate(bill.payment_date)) ?? '',
    receipt_deductions: receipt_deductions?.length ? receipt_deductions : [newDeduction()],
    lifts: lift_set ?? lift_wise_dataset ?? [],
  }
}

export interface OpenBillsAnswer {
  val?: { excess?: Amount }
  /** The bills of a contract: `data` if nothing has been paid yet, `billing_set` after earlier receipts. */
  data?: StoredBill[]
  billing_set?: StoredBill[]
}

/** Returns the bills to which a new receipt can be allocated, with what is still due on them. */
export const openBills = ({ data, billing_set }: OpenBillsAnswer, hasEarlier: boolean): Bill[] =>
  (hasEarlier
    ? (billing_set ?? [])
        .filter((bill) => hundredths(bill.allocated_amount) !== hundredths(bill.total_value))
        .map((bill) => ({
          ...bill,
          total_value: isBlank(bill.receipt_outstanding) ? bill.total_value : bill.receipt_outstanding,
        }))
    : (data ?? [])
  ).map(billOf)

/**
 * Allocates the excess of earlier receipts, and then an amount, to the bills in their order. Whatever is left
 * of the amount is its excess.
 */
export function allocateToBills(amount: Amount, bills: readonly Bill[], earlier: Amount = 0) {
  const own = Math.max(hundredths(amount), 0)
  let left = own + Math.max(hundredths(earlier), 0)
  const allocated = bills.map((bill) => {
    const due = Math.max(hundredths(bill.total_value), 0)
    const part = Math.min(left, due)
    left -= part
    return { ...bill, allocated_amount: part / 100, receipt_outstanding: (due - part) / 100 }
  })
  const excess = Math.min(left, own)
  return { bills: allocated, excess: excess / 100, earlierLeft: (left - excess) / 100 }
}

const rounded = (value: number) => (value === 0 ? 0 : (hundredths(value) / 100).toFixed(2))

/** The part of a receipt that pays for one lift on a bill. */
export type LiftShare = ReturnType<typeof splitOverLifts>[number]

/** Subtracts an amount. Floating-point errors would count as a remainder for the next lift. */
const minus = (amount: number, part: number) => Number((amount - part).toFixed(6))

/**
 * Returns what earlier receipts have paid of a bill, or 0 if the server has deducted that from the lifts.
 * The amounts of lifts are rounded separately, so their sum can differ by up to 0.01 for each.
 */
function paidBefore({ total_value, lifts }: Bill): number {
  if (isBlank(total_value)) return 0
  const paid = sumOf([...lifts.map((lift) => lift.total_value), -Number(total_value)])
  return hundredths(paid) > lifts.length ? paid : 0
}

/**
 * Splits what is allocated to a bill among its lifts, in their order, and works out the tax in each part.
 * Each amount is rounded separately; the next lift gets the exact remainder.
 */
export function splitOverLifts(bill: Bill, rateOf: (lift: LiftDue) => Amount | undefined) {
  let left = Number(bill.allocated_amount) || 0
  let paid = paidBefore(bill)
  return bill.lifts.flatMap((lift) => {
    const value = Number(lift.total_value) || 0
    const settled = Math.min(paid, Math.max(value, 0))
    paid = minus(paid, settled)
    const total = minus(value, settled)
    if (left <= 0 || total <= 0) return []
    const part = Math.min(left, total)
    left = minus(left, part)
    const basic = part / (1 + (Number(rateOf(lift)) || 0) / 100)
    return {
      lift_id: lift.lift_id,
      payment_date: lift.payment_date,
      basic_amount: lift.basic_value,
      tax_amount: lift.tax_amount,
      total_amount: lift.total_value,
      receipt_basic_allocation: rounded(basic),
      receipt_tax_allocation: rounded(part - basic),
      receipt_allocation_amount: rounded(part),
      receipt_outstanding_amount: rounded(total - part),
      receipt_remaining_amount: rounded(left),
    }
  })
}

const kept = ({ receipt_deductions: rows }: Bill) => rows.filter(({ delete_flag }) => !delete_flag)
export const deductionOf = (bill: Bill) =>
  sumOf(kept(bill).map(({ deduction_amount: amount }) => amount ?? 0))

/** The excess of earlier receipts, and that of this one. */
export interface LeftOver {
  previous: Amount
  excess: Amount
}

export function allocationTotals(bills: readonly Bill[]) {
  const above = (values: Amount[]) => sumOf(values.map(Number).filter((value) => value > 0))
  return {
    total: above(bills.map((bill) => bill.total_value)),
    allocated: above(bills.map((bill) => bill.allocated_amount)),
    deducted: sumOf(bills.map(deductionOf)),
  }
}

/**
 * Returns what is left of the earlier excess after a receipt was allocated. The earlier excess has paid
 * whatever the receipt's own amount has not.
 */
export function earlierLeft(bills: readonly Bill[], amount: Amount, { previous, excess }: LeftOver): number {
  const own = hundredths(amount) - hundredths(excess)
  const fromEarlier = Math.max(hundredths(allocationTotals(bills).allocated) - own, 0)
  return Math.max(hundredths(previous) - fromEarlier, 0) / 100
}

const NONE = 'no_set_found'

const deductionRows = (bills: readonly Bill[]) =>
  bills.flatMap(({ receipt_deductions, receipt_bill_allocation_id }) =>
    receipt_deductions.map((row) => ({ ...row, receipt_bill_allocation_id })),
  )
type DeductionRow = ReturnType<typeof deductionRows>[number]

const isAlike = (one: DeductionRow, other: DeductionRow) =>
  sameId(one.deduction_id, other.deduction_id) &&
  hundredths(one.deduction_amount) === hundredths(other.deduction_amount)

/**
 * Returns the changes that turn the saved deductions into those on the page. A row that an earlier attempt
 * has already added is not added again.
 */
export function deductionChanges(bills: readonly Bill[], stored: readonly Bill[], receipt_id: number) {
  const [rows, there] = [deductionRows(bills), deductionRows(stored).filter(({ id }) => id)]
  const [kept, fresh] = [rows.filter(({ id }) => id), rows.filter(({ id }) => !id)]
  const strays = there.filter(({ id }) => !kept.some((row) => sameId(row.id, id)))

  const added = fresh.filter((row) => {
    if (row.delete_flag || !(row.deduction_id || hundredths(row.deduction_amount))) return false
    const place = strays.findIndex(
      (one) => sameId(one.receipt_bill_allocation_id, row.receipt_bill_allocation_id) && isAlike(one, row),
    )
    if (place >= 0) strays.splice(place, 1)
    return place < 0
  })
  const changed = kept.filter((row) => {
    const before = there.find(({ id }) => sameId(id, row.id))
    return row.delete_flag ? before : !before || !isAlike(before, row)
  })

  const sent = (row: DeductionRow) => ({
    active: !row.delete_flag,
    deduction_amount: Number(row.deduction_amount) || 0,
    deduction_id: row.deduction_id,
    receipt_bill_allocation_id: row.receipt_bill_allocation_id,
    receipt_id,
  })
  const updated = [...changed, ...strays.map((row) => ({ ...row, delete_flag: true }))]
  return {
    insert_params: added.length ? added.map(sent) : NONE,
    update_params: updated.length ? updated.map((row) => ({ ...sent(row), id: row.id })) : NONE,
  }
}

/**
 * Returns what is still due on a deposit after a receipt, or null if its first receipt has paid all of it.
 */
export function pendingDeposit(full: Amount, pending: Amount | undefined, paid: Amount): number | null {
  if (isBlank(pending) && hundredths(full) === hundredths(paid)) return null
  return (hundredths(isBlank(pending) ? full : pending) - hundredths(paid)) / 100
}
