/*
 * Sets up two approval levels, picks a large and a small running contract, and raises bills on
 * them with different approval decisions. Each bill gathers the dues of one payment date, stores
 * the totals, takes the payments, flags the date and then goes to the approvers. Contracts, their
 * payments and the three users must already be stored.
 */
import { toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { toIds } from '../../engine/values'
import { CONTRACT, paymentsIn } from '../../mechanisms/liftcare/agreements'
import { flagDays, freeDays, takePayments } from '../../mechanisms/liftcare/bills'
import { duesOf, liftDues, periodOf } from '../../mechanisms/liftcare/dues'
import { sendToApprovers } from '../approvals'
import { adder } from '../rows'

/** Adds bills that are approved, waiting for approval or rejected. */
export function seedBills(records: Records) {
  const add = adder(records)
  // A missing user fails here, when id is read, and not later as an empty approver.
  const userOf = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]!.id
  const [asha, vikram, imran] = [userOf('asha'), userOf('vikram'), userOf('imran')]
  add(
    'approval_list',
    [
      { condition_apply: 'OR', users_id: [vikram, imran] },
      { condition_apply: 'AND', users_id: [vikram, asha] },
    ].map((level, place) => ({
      ...level,
      transaction_type: 'Billing',
      level: `Level ${place + 1}`,
      setting_type: 'NonMonetaryLevel',
    })),
  )
  const hsn = records.where('global_mstr', { transaction_type: 'HSN' })[0]?.id

  /** Adds a bill for one payment date of a contract, and applies the decisions of its approvers. */
  function bill(contract: Row, place: number, decisions: [number, string][]) {
    // place counts the dues of the contract from 0. A place beyond the last due throws.
    const { payment_date: day } = duesOf(records, contract.id)[place]!
    const days = new Set([day])
    const { terms, payments } = paymentsIn(records, CONTRACT, contract.id)
    const lifts = liftDues(records, contract.id, days)
    // Amounts may be numbers or numeric strings, hence Number. Rounding to two decimals removes
    // floating point remainders; forty rows of 3540 give 141600.
    const sum = (field: string) => Number(lifts.reduce((all, row) => all + Number(row[field]), 0).toFixed(2))
    const { start_period, end_period } = periodOf(records, terms!, payments, String(day))
    const row = records.insert('billing_details', {
      contract_id: contract.id,
      contract_no: contract.contract_no,
      customer_id: contract.customer_id,
      branch_id: records.get('customer_dtl', contract.customer_id)?.branch,
      payment_term_id: terms?.payment_term_id,
      payment_frequency: terms?.payment_frequency,
      period_from: start_period,
      period_to: end_period,
      hsn,
      bill_date: toDay(records.now),
      base_value: sum('basic_value'),
      tax_value: sum('tax_amount'),
      total: sum('total_value'),
      tax_flag: 0,
      status: 'created',
      created_by: imran,
      narration: 'Maintenance of lifts',
      contract_payment_detail_id: lifts.map(({ id }) => id),
      c_pmt_dtl_id_less: [],
    })
    // The number is built from the id, which is known only after the insert: row 7 becomes B-1007.
    records.update('billing_details', row.id, { billing_no: `B-${1000 + row.id}` })
    takePayments(records, row)
    flagDays(records, contract.id, days, true)
    const { status } = sendToApprovers(records, 'Billing', row.id, imran, decisions)
    // A rejection hands the same dates to freeDays that went to flagDays above.
    if (status === 'rejected') freeDays(records, contract.id, days)
  }

  const running = records
    .where('contract_details', { status: 'Contract Approved' })
    .filter(({ cancel_flag }) => !cancel_flag)
  // Counts must match seedContracts, which stores 40 lifts in its largest contract. findLast takes
  // the last stored match, and the cancel_flag filter has already dropped the two-lift contract
  // that is being cancelled.
  const withLifts = (count: number) => running.findLast(({ lift_ids }) => toIds(lift_ids).length === count)!
  const [large, small] = [withLifts(40), withLifts(2)]
  const approved: [number, string][] = [
    [vikram, 'Approved'],
    [asha, 'Approved'],
  ]
  bill(large, 0, approved)
  bill(large, 1, approved)
  bill(large, 2, [[asha, 'Approved']])
  bill(small, 0, approved)
  bill(small, 1, [[vikram, 'Rejected']])
}
