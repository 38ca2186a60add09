/*
 * Checks how much of a payment after completion a lift owes when it leaves in the middle of the
 * period.
 */
import { expect, test } from 'vitest'
import { callOf } from '../../testing'
import { shareOfStarted } from './started-period'

// From 2026-07-01 to 2026-08-16 are 46 days. The quarter has 92, so half of 1000 is owed. The
// whole term up to 2026-12-31 has 184, so it is a quarter, 250.
test.each([
  ['the days until it leaves', 'After Completion', 'Quarterly', '2026-08-16', 500],
  ['nothing for a period that has not begun', 'After Completion', 'Quarterly', '2026-07-01', undefined],
  ['nothing if it pays in advance', 'In Advance', 'Quarterly', '2026-08-16', undefined],
  ['its days of the whole term', 'After Completion', 'Full in advance', '2026-08-16', 250],
])('a lift that leaves its contract owes %s (%s, %s)', (_, term, payment_frequency, day, basic_value) => {
  const { records } = callOf('Administrator')
  const terms = records.insert('contract_payment_schedule', {
    payment_term_id: records.where('payment_term_mstr', { term })[0]!.id,
    payment_frequency,
    payment_end_date: '2026-12-31',
  })
  // The earlier payment is there only to set the start: the period of the second one begins the
  // day after it, on 2026-07-01.
  const [earlier, payment] = ['2026-06-30', '2026-09-30'].map((payment_date) =>
    records.insert('contract_payment_details', {
      contract_payment_schedule_id: terms.id,
      lift_id: 1,
      payment_date,
      basic_value: '1000.00',
      tax_amount: '180.00',
      total_value: '1180.00',
    }),
  )
  expect(earlier).toBeDefined()
  const share = basic_value && {
    basic_value,
    tax_amount: basic_value * 0.18,
    total_value: basic_value * 1.18,
  }
  expect(shareOfStarted(records, terms, payment!, day)).toEqual(share)
})
