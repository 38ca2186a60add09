import { toDay } from '../../engine/dates'
import type { Row, Rows } from '../../engine/table'
import { same } from '../../engine/values'
import { stateOf } from '../../tables/states'
import { CONTRACT, paymentsIn, taxRateOf } from './agreements'
import { duesOf, isOwed } from './dues'

const amount = (value: number) => Number(value.toFixed(2))
const sum = (rows: readonly Row[], field: string) =>
  rows.reduce((all, row) => all + Number(row[field] ?? 0), 0)

/** Returns the receipts of a contract, without those that an approver or the bank has rejected. */
export const receiptsOf = (records: Rows, contract: unknown) =>
  records.holding('receipt', 'contract_id', contract).filter(({ status }) => stateOf(status) !== 'rejected')

/** Returns the last receipt of a contract that is allocated to bills. */
export const allocatedReceipt = (records: Rows, contract: unknown) =>
  receiptsOf(records, contract).findLast(
    ({ id }) => records.holding('receipt_bill_allocation', 'receipt_id', id).length > 0,
  )

/**
 * Returns what each receipt of a contract leaves for later ones, and the part of its allocations that is no
 * longer covered: an earlier receipt had left the money for it, and has been rejected since. What a rejected
 * receipt had used is left again.
 */
function excesses(records: Rows, contract: unknown, counts = (_: Row) => true) {
  let left = 0
  return receiptsOf(records, contract)
    .filter(counts)
    .map((receipt) => {
      const { previous_excess, total_excess } = receipt
      if (total_excess == null) return { receipt, uncovered: 0 }
      const rest = amount(left + Number(total_excess) - Number(previous_excess ?? 0))
      left = Math.max(rest, 0)
      return { receipt, left, uncovered: Math.max(-rest, 0) }
    })
}

/** Returns the amount that earlier receipts left for later bills. The receipt `but` does not count. */
export const excessOf = (records: Rows, contract: unknown, but?: number) =>
  // A receipt that found no open bill counts too: its whole amount is left.
  excesses(records, contract).findLast(({ receipt, left }) => receipt.id !== but && left !== undefined)
    ?.left ?? 0

/** Returns the excess without receipts that are still waiting for approval. */
export const approvedExcessOf = (records: Rows, contract: unknown) =>
  excesses(records, contract, ({ status }) => stateOf(status) !== 'pending').findLast(
    ({ left }) => left !== undefined,
  )?.left ?? 0

/** The tables that allocate receipts to bills and to lifts, and their amounts. */
const ALLOCATED = {
  receipt_bill_allocation: 'allocated_amount',
  receipt_lift_allocation: 'receipt_allocation_amount',
}

/** Returns the allocations of the contract's receipts, without amounts that are no longer covered. */
export const collectedIn = (records: Rows, contract: unknown, table: keyof typeof ALLOCATED): Row[] =>
  excesses(records, contract).flatMap(({ receipt, uncovered }) => {
    const rows = records.holding(table, 'receipt_id', receipt.id)
    if (!uncovered) return rows
    const field = ALLOCATED[table]
    // The oldest bills are paid first, so the last ones are open again.
    let covered = sum(rows, field) - uncovered
    return rows.map((row) => {
      const value = Math.min(Number(row[field] ?? 0), Math.max(covered, 0))
      covered -= value
      return { ...row, [field]: amount(value) }
    })
  })

const taxOf = (records: Rows, contract: unknown) => {
  const { terms } = paymentsIn(records, CONTRACT, contract)
  return { tax_id: terms?.tax_id ?? null, tax_percentage: taxRateOf(records, terms) }
}

/** Returns a function that gives the amount paid so far for a day, or for one lift on that day. */
function paidSoFar(records: Rows, contract: unknown, but?: number) {
  const of = (name: keyof typeof ALLOCATED) =>
    collectedIn(records, contract, name).filter(({ receipt_id }) => !same(receipt_id, but ?? 0))
  const paid = new Map<string, number>()
  const add = (key: string, value: unknown) => paid.set(key, (paid.get(key) ?? 0) + Number(value ?? 0))
  for (const row of of('receipt_bill_allocation')) add(String(row.payment_date), row.allocated_amount)
  for (const row of of('receipt_lift_allocation'))
    add(`${String(row.payment_date)} ${String(row.lift_id)}`, row.receipt_allocation_amount)
  return (day: unknown, lift?: unknown) =>
    paid.get(lift === undefined ? String(day) : `${String(day)} ${String(lift)}`) ?? 0
}

/** Returns the payments that are billed or due, oldest first, with what each lift still has to pay. */
export function billsOf(records: Rows, contract: unknown, but?: number) {
  const today = toDay(records.now)
  const tax = taxOf(records, contract)
  const rate = Number(tax.tax_percentage ?? 0)
  const paid = paidSoFar(records, contract, but)
  const byDay = new Map<unknown, Row[]>()
  for (const row of paymentsIn(records, CONTRACT, contract).payments)
    byDay.set(row.payment_date, [...(byDay.get(row.payment_date) ?? []), row])

  return duesOf(records, contract)
    .filter(({ payment_date, bill_flag }) => bill_flag || String(payment_date) <= today)
    .filter(isOwed(records, contract))
    .sort((a, b) => (String(a.payment_date) < String(b.payment_date) ? -1 : 1))
    .map(({ payment_date, total_amount }) => {
      const allocated = amount(paid(payment_date))
      return {
        payment_date,
        ...tax,
        total_value: total_amount,
        allocated_amount: allocated,
        receipt_outstanding: amount(Number(total_amount) - allocated),
        receipt_deductions: [] as Row[],
        lifts: (byDay.get(payment_date) ?? []).map((row) => {
          const total_value = amount(Number(row.total_value) - paid(payment_date, row.lift_id))
          const basic_value = amount(total_value / (1 + rate / 100))
          return {
            lift_id: row.lift_id,
            payment_date,
            total_value,
            basic_value,
            tax_amount: amount(total_value - basic_value),
            tax_percentage: tax.tax_percentage,
          }
        }),
      }
    })
}

/**
 * Returns the bills that a receipt is allocated to, as they were saved with it. `lift_set` holds what each
 * lift would have to pay without this receipt.
 */
export function billsOfReceipt(records: Rows, { id, contract_id }: Row) {
  const open = billsOf(records, contract_id, id)
  const deductions = records.holding('receipt_deductions', 'receipt_id', id)
  return records
    .holding('receipt_bill_allocation', 'receipt_id', id)
    .map((row) => ({
      payment_date: row.payment_date,
      total_value: row.tcv,
      allocated_amount: row.allocated_amount,
      receipt_outstanding: row.receipt_outstanding,
      tax_id: row.tax_id,
      tax_percentage: row.tax_percentage,
      receipt_bill_allocation_id: row.id,
      receipt_deductions: deductions
        .filter((one) => same(one.receipt_bill_allocation_id, row.id) && one.active !== false)
        .map((one) => ({
          id: one.id,
          deduction_id: one.deduction_id,
          deduction_amount: one.deduction_amount,
          deduction_name: records.get('global_mstr', one.deduction_id)?.name ?? null,
        })),
      lift_set: open.find(({ payment_date }) => payment_date === row.payment_date)?.lifts ?? [],
    }))
}

/** Returns the allocations of receipts that everyone has approved. */
const approvedIn = (records: Rows, contract: unknown, table: keyof typeof ALLOCATED) =>
  collectedIn(records, contract, table).filter(
    ({ receipt_id }) => stateOf(records.get('receipt', receipt_id)?.status) === 'approved',
  )

export const collected = (records: Rows, contract: unknown) =>
  sum(approvedIn(records, contract, 'receipt_bill_allocation'), 'allocated_amount')

export const collectedFor = (records: Rows, contract: unknown, lift: unknown) =>
  sum(
    approvedIn(records, contract, 'receipt_lift_allocation').filter(({ lift_id }) => same(lift_id, lift)),
    'receipt_allocation_amount',
  )
