/*
 * Sets up the approval levels for receipts, then adds five receipts that each stop at a different
 * point of the approval flow. `receipt` inserts a row, spreads its amount over the contract's
 * bills and their lifts, and returns the id, which `decided` sends to the approvers with the
 * decisions it was given. The levels are stored before the first receipt is sent. The sample users
 * and at least four approved contracts must already be in `records`.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { billsOf } from '../../mechanisms/liftcare/receipt-bills'
import { sendToApprovers } from '../approvals'
import { adder } from '../rows'

/** Adds receipts in every state, some of them allocated to bills, and their approval levels. */
export function seedReceipts(records: Records) {
  const add = adder(records)
  // The seeding stops here if a user is missing, because the first element of an empty result has
  // no `id`.
  const userOf = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]!.id
  const [asha, vikram, meera, imran] = ['asha', 'vikram', 'meera', 'imran'].map(userOf) as [
    number,
    number,
    number,
    number,
  ]
  // Level 1 names two users joined by `OR`, level 2 a single one with `AND`. The order matters, as
  // `decided` signs its first decision for level 1 and the next for level 2.
  for (const [level, [condition_apply, users_id]] of [
    ['OR', [vikram, meera]] as const,
    ['AND', [asha]] as const,
  ].entries())
    add('approval_list', [
      {
        transaction_type: 'Receipt',
        level: `Level ${level + 1}`,
        condition_apply,
        users_id,
        setting_type: 'NonMonetaryLevel',
      },
    ])

  const first = (table: string, fields: object = {}) => records.where(table, { ...fields })[0]?.id ?? null
  const common = {
    mode_of_receipt_id: first('receipt_mode_mstr'),
    receipt_narration_id: first('receipt_narrations'),
    payment_received_id: first('payment_received'),
    bank_id: first('global_mstr', { transaction_type: 'Bank' }),
    rcptdt: toDay(records.now),
    instdt: toDay(addDays(records.now, -2)),
    dedamt: 0,
  }
  const contracts = records.where('contract_details', { status: 'Contract Approved' })
  // Shared by the calls of `receipt`. `rc_no` is built before the increment, so the first receipt
  // gets RC-501 with 77810 and the second RC-502 with 77811.
  let number = 0

  /** Adds a receipt for a contract, and allocates it to the oldest bills if `isAllocated` is set. */
  function receipt(place: number, amt: number, fields: object = {}, isAllocated = true) {
    const contract_id = contracts[place]!.id
    const [id] = add('receipt', [
      {
        ...common,
        contract_id,
        amt,
        rc_no: `RC-${501 + number}`,
        instno: `7781${number++}`,
        created_by: imran,
        status: 'Just Created',
        deposit_flag: false,
        ...(isAllocated && { excess: 0, total_excess: 0 }),
        ...fields,
      },
    ]) as [number]
    let left = isAllocated ? amt : 0
    // Bills are served in the order `billsOf` returns them, until the amount is used up. With
    // 300,000 for bills of 200,000 and 150,000, the first is settled and the second gets 100,000,
    // leaving "50000.00" open. Later bills still get a row, with an allocation of 0.
    for (const bill of isAllocated ? billsOf(records, contract_id, id) : []) {
      const allocated_amount = Math.min(left, bill.receipt_outstanding)
      left -= allocated_amount
      const [allocation] = add('receipt_bill_allocation', [
        {
          receipt_id: id,
          contract_details_id: contract_id,
          payment_date: bill.payment_date,
          tcv: bill.receipt_outstanding,
          total_deduction: 0,
          allocated_amount,
          tax_id: bill.tax_id,
          receipt_outstanding: (bill.receipt_outstanding - allocated_amount).toFixed(2),
          tax_percentage: bill.tax_percentage,
        },
      ])
      let open = allocated_amount
      // The bill's share is passed on to its lifts in the same way, but lifts that get nothing
      // have no row: 10,000 over two lifts of 6,000 gives 6,000 and 4,000.
      for (const { lift_id, payment_date, total_value } of bill.lifts) {
        const part = Math.min(open, total_value)
        open -= part
        if (part > 0)
          add('receipt_lift_allocation', [
            {
              receipt_id: id,
              receipt_bill_allocation_id: allocation,
              contract_detail_id: contract_id,
              lift_id,
              payment_date,
              total_amount: total_value,
              receipt_allocation_amount: part,
              receipt_outstanding_amount: total_value - part,
            },
          ])
      }
    }
    return id
  }
  const decided = (id: number, ...decisions: string[]) => {
    const signed = decisions.map((decision, place): [number, string] => [place ? asha : vikram, decision])
    return sendToApprovers(records, 'Receipt', id, imran, signed).id
  }

  decided(receipt(0, 300_000), 'Approved', 'Approved')
  const realized = decided(receipt(1, 10_620), 'Approved', 'Approved')
  records.update('receipt', realized, {
    status: 'Realization Accepted',
    realamt: 10_620,
    realdt: toDay(records.now),
  })
  // Without decisions the receipt is sent but nobody has signed it yet. The next one has passed
  // level 1 only, and the last is turned down there.
  decided(receipt(2, 5000, {}, false))
  decided(receipt(3, 10_000, {}, false), 'Approved')
  decided(receipt(3, 8000, { reason_for_rejection: 'The cheque has bounced' }, false), 'Rejected')
}
