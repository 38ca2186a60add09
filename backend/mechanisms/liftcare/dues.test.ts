/*
 * Checks the edges of a contract: until which day its payments can be billed, and which days a
 * payment covers. Contracts and terms are plain objects with the id 0, so only the rows that they
 * point to have to be stored.
 */
import { expect, test } from 'vitest'
import { callOf } from '../../testing'
import { canBill, periodOf } from './dues'

// The verdicts are for 2027-01-31, 2027-02-01 and 2027-03-01. The day on which a newer contract
// begins is already excluded, but the cancellation day still counts.
test.each([
  ['Contract Approved', null, [true, true, true]],
  ['Contract Renewed', null, [true, true, false]],
  ['Merged with O/S', '2027-02-01', [true, false, false]],
  ['Contract Cancelled', null, [true, true, false]],
])(
  'status "%s", merge date %s: finds the payments that can still be billed',
  (status, merged_date, expected) => {
    const { records } = callOf('Administrator')
    const [terms] = records.all('contract_payment_schedule')
    // The renewed contract has no merge date, so it ends where the contract in `new_contract_id`
    // starts.
    records.update('contract_payment_schedule', terms!.id, { payment_start_date: '2027-03-01' })
    const contract = {
      id: 0,
      status,
      merged_date,
      new_contract_id: terms!.contract_detail_id,
      cancellation_date: '2027-02-01',
    }
    const days = ['2027-01-31', '2027-02-01', '2027-03-01']
    expect(days.map((payment_date) => canBill(records, contract)({ id: 0, payment_date }))).toEqual(expected)
  },
)

// In the last case, a quarter from 2026-08-10 would end on 2026-11-09, but the payment of
// 2026-10-10 cuts it to 2026-10-09.
test.each([
  ['from its day on', 'moving', false, '2026-05-10', '2026-05-10', '2026-08-09'],
  ['up to the end of the contract', 'moving', false, '2027-02-10', '2027-02-10', '2027-03-09'],
  ['up to its day', 'moving', true, '2026-08-09', '2026-05-10', '2026-08-09'],
  ['from the start of the contract', 'fin', false, '2026-05-01', '2026-05-10', '2026-06-30'],
  ['within a quarter of the financial year', 'fin', true, '2026-09-30', '2026-07-01', '2026-09-30'],
  ['since the previous payment', 'moving', true, '2027-03-09', '2027-02-10', '2027-03-09'],
  ['until the next payment', 'moving', false, '2026-08-10', '2026-08-10', '2026-10-09'],
])(
  'a quarterly payment covers the time %s (%s)',
  (_, year_type, isAfterwards, day, start_period, end_period) => {
    const { records } = callOf('Administrator')
    const term = records
      .all('payment_term_mstr')
      .find((row) => (row.term === 'After Completion') === isAfterwards)
    const terms = {
      id: 0,
      payment_frequency: 'Quarterly',
      payment_term_id: term!.id,
      payment_start_date: '2026-05-10',
      payment_end_date: '2027-03-09',
      year_type,
    }
    // The day itself must be among the payments, because only lifts that pay on it are compared
    // with their other days.
    const payments = ['2026-10-10', '2027-02-09', day].map((payment_date, id) => ({
      id,
      lift_id: 1,
      payment_date,
    }))
    expect(periodOf(records, terms, payments, day)).toEqual({ start_period, end_period })
  },
)
