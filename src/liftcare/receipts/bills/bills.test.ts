/*
 * Checks the arithmetic of receipts: allocating them to bills, splitting them among lifts, and
 * deriving deduction changes and pending deposits. It runs on plain objects, without requests.
 */
import { expect, test } from 'vitest'
import {
  allocationTotals,
  billOf,
  deductionChanges,
  earlierLeft,
  allocateToBills,
  openBills,
  pendingDeposit,
  splitOverLifts,
  type Bill,
  type StoredBill,
} from './bill'

/**
 * Goes through `billOf`, so each bill gets a blank deduction row unless a test passes its own.
 */
const bill = (more: object = {}) =>
  billOf({
    payment_date: '01-04-2026',
    total_value: '1000.00',
    receipt_deductions: null,
    ...more,
  } as StoredBill)

test('allocates a receipt to the bills in their order and returns the excess', () => {
  // The first bill takes 1000 and leaves 500.55 for the second, which still owes 499.45.
  const { bills, excess } = allocateToBills('1500.55', [bill(), bill(), bill({ total_value: 0 })])
  expect(bills.map((one) => [one.allocated_amount, one.receipt_outstanding])).toEqual([
    [1000, 0],
    [500.55, 499.45],
    [0, 0],
  ])
  expect(excess).toBe(0)
  // These bills are already allocated, but only `total_value` counts as due: 2500 - 2000 = 500.
  expect(allocateToBills(2500, bills).excess).toBe(500)
})

// In the last case 2600 meets 2000 due. Of the 600 left, at most the new 100 is excess, so 500
// stays with the earlier receipts.
test.each([
  ['before the new amount', 700, 1000, { excess: 0, earlierLeft: 0 }, 1000],
  ['and keeps the rest of the new amount', 700, 1500, { excess: 200, earlierLeft: 0 }, 1000],
  ['and keeps what is more than all bills', 2500, 100, { excess: 100, earlierLeft: 500 }, 1000],
])('uses the excess of earlier receipts %s', (_, earlier, amount, left, first) => {
  const { bills, ...rest } = allocateToBills(amount, [bill(), bill()], earlier)
  expect(rest).toEqual(left)
  expect(bills[0]!.allocated_amount).toBe(first)
  // Works the same remainder out from the allocated bills, so both calculations must agree.
  expect(earlierLeft(bills, amount, { previous: earlier, excess: rest.excess })).toBe(rest.earlierLeft)
})

test('counts only what earlier receipts have left unpaid', () => {
  // The first bill is fully allocated and drops out. The last has no outstanding amount, so its
  // full value is due.
  const billing_set = [
    bill({ allocated_amount: 1000, receipt_outstanding: 0 }),
    bill({ allocated_amount: 400, receipt_outstanding: 600 }),
    bill({ allocated_amount: 0, receipt_outstanding: null }),
  ] as unknown as StoredBill[]
  expect(openBills({ billing_set }, true).map(({ total_value }) => total_value)).toEqual([600, '1000.00'])
})

test('splits part of a bill among its lifts, with the tax included', () => {
  const lift = (lift_id: number) => ({ lift_id, total_value: '1180.00', basic_value: 1000, tax_amount: 180 })
  const lifts = [lift(1), lift(2), lift(3)]
  const paid = { ...bill({ lift_set: lifts, total_value: 3540 }), allocated_amount: 1500 } as Bill
  // The first lift takes 1180, the second the other 320: 320 / 1.18 = 271.19, and 48.81 is tax.
  // Nothing is left for the third, so it gets no row.
  const parts = splitOverLifts(paid, () => 18)
  expect(parts.map((one) => [one.receipt_basic_allocation, one.receipt_tax_allocation])).toEqual([
    ['1000.00', '180.00'],
    ['271.19', '48.81'],
  ])
  expect(parts[1]).toMatchObject({ receipt_outstanding_amount: '860.00', receipt_remaining_amount: 0 })
  // 3540.3 pays exactly three lifts of 1180.1. A floating-point remainder would add a fourth row.
  const whole = [1, 2, 3, 4].map((id) => ({ ...lift(id), total_value: 1180.1 }))
  const most = { ...paid, lifts: whole, total_value: 4720.4, allocated_amount: 3540.3 } as Bill
  expect(splitOverLifts(most, () => 18)).toHaveLength(3)
  // A lift with nothing due gets no row and takes nothing from the others.
  const settled = { ...paid.lifts[0]!, lift_id: 9, total_value: 0 }
  expect(splitOverLifts({ ...paid, lifts: [settled, ...paid.lifts] }, () => 18)).toEqual(parts)
  expect(splitOverLifts(paid, () => null)[0]).toMatchObject({ receipt_tax_allocation: 0 })
})

test('inserts new deductions, and updates those that were changed or removed', () => {
  const read = [
    { id: 1, deduction_id: 4, deduction_amount: '50.00' },
    { id: 2, deduction_id: 5, deduction_amount: 20 },
    { id: 3, deduction_id: 6, deduction_amount: 30 },
  ]
  // In order: the same amount in another notation, a changed one, a removed row, a new one and a
  // blank one. The first and last must send nothing.
  const receipt_deductions = [
    { ...read[0]!, deduction_amount: 50 },
    { ...read[1]!, deduction_amount: 25 },
    { ...read[2]!, delete_flag: true },
    { deduction_id: 7, deduction_amount: 5 },
    { deduction_id: null, deduction_amount: 0 },
  ]
  const ofBill = (rows: object[]) => [bill({ receipt_deductions: rows, receipt_bill_allocation_id: 9 })]
  const bills = ofBill(receipt_deductions)
  const { insert_params, update_params } = deductionChanges(bills, ofBill(read), 3)
  expect(insert_params).toMatchObject([{ deduction_id: 7, receipt_bill_allocation_id: 9 }])
  expect(update_params).toMatchObject([
    { id: 2, active: true, deduction_amount: 25 },
    { id: 3, active: false },
  ])
  // As after a partly successful attempt: row 3 is gone and the new deduction is stored with id 8,
  // so only row 2 still differs.
  const again = [...read.slice(0, 2), { id: 8, deduction_id: 7, deduction_amount: '5.00' }]
  expect(deductionChanges(bills, ofBill(again), 3)).toMatchObject({
    insert_params: 'no_set_found',
    update_params: [{ id: 2 }],
  })
  // 50 + 25 + 5 = 80, without the removed 30.
  expect(allocationTotals(bills)).toMatchObject({ total: 1000, deducted: 80 })
  expect(deductionChanges([bill()], [], 3)).toEqual({
    insert_params: 'no_set_found',
    update_params: 'no_set_found',
  })
})

// Null means that the first receipt paid everything. Once a pending amount exists, paying it off
// gives 0 instead.
test.each([
  [900, undefined, 900, null],
  [900, null, 400, 500],
  [900, 500, 500, 0],
])(
  'calculates what is still due on a deposit (full %s, due before %s, paid %s, due after %s)',
  (full, pending, paid, left) => {
    expect(pendingDeposit(full, pending, paid)).toBe(left)
  },
)
