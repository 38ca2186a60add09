/*
 * Checks the figures of a contract with fixed dates and amounts, without a page or a backend:
 * months and price of an instalment, visit numbers, opening debts and period lengths. The first
 * tests share a lift without instalments and a period of one year, and `chained` gives such
 * periods their end dates.
 */
import { expect, test } from 'vitest'
import type { LiftEntry, Period, Visit } from '../../schedules/lift-entry'
import { withInstalments, eachPeriodKeepsFirstDay, type PaymentChoice } from '../../schedules/payments'
import { blankPeriod, chained, lengthUpTo } from '../../schedules/periods'
import { monthsPaid } from './months-paid'
import { openingOutstanding } from './outstanding'
import { byChecklist, plannedVisits } from './planned-visits'

const lift = (more: object) =>
  ({ lift_id: 7, lift_code: 'L-007', payment_table_dataset: [], ...more }) as unknown as LiftEntry

const [year] = chained([{ ...blankPeriod('2024-04-01'), no_of_years: 1, basic_value: 12_000 }]) as [Period]

// The year costs 12,000. A quarter is 3,000 over 3 months, so 1,000.00 a month, but a monthly
// instalment of 1,000 over 12 months gives 83.33.
test.each([
  ['moving', 'Full in advance', 12, '1000.00'],
  ['fin', 'Full in advance', 12, '1000.00'],
  // The monthly amount is divided by the months of the period again.
  ['fin', 'Monthly', 12, '83.33'],
  ['fin', 'Quarterly', 3, '1000.00'],
  ['moving', 'Half Yearly', 6, '1000.00'],
] as const)(
  'notes the months of an instalment: year type "%s", paid "%s", %i months',
  (paymentYrRadio, frequency, months, price) => {
    const choice: PaymentChoice = {
      paymentYrRadio,
      payment_frequency: frequency,
      payment_term_id: null,
      tax_mstr_id: { id: 1, taxper: 18 },
    }
    const rules = { keepsFirstDay: eachPeriodKeepsFirstDay, monthsOf: monthsPaid }
    const [paid] = withInstalments([lift({ amc_dataset: [year] })], choice, rules)
    expect(paid!.payment_table_dataset[0]).toMatchObject({ total_month: months, per_month: price })
  },
)

// Ten days contain no whole month, so the price must be zero and not the result of a division by
// zero.
test('has no price per month for a period of only a few days', () => {
  const [days] = chained([{ ...blankPeriod('2024-04-01'), no_of_days: 10, basic_value: 500 }])
  const choice = { payment_frequency: 'Full in advance', paymentYrRadio: 'moving' } as PaymentChoice
  expect(monthsPaid!(days!, { basic_value: '500.00', months: 0 }, choice)).toEqual({
    total_month: 0,
    per_month: '0.00',
  })
})

// The 14 monthly visits run from 1 to 12 and then 1, 2; the 3 annual ones run 1, 2, 1. The 17
// visits of "270 Days" follow the limit passed in: with 16 the last is 1, with 15 it is 2.
test('numbers each type of visit separately, and starts again after its last checklist', () => {
  const visit = (frequency_name: string, days: number) =>
    ({ frequency_name, frequency_dates: Array.from({ length: days }, () => '2024-04-01') }) as Visit
  const lifts = [
    lift({ visit_schedule: [visit('Monthly', 14), visit('Annual', 3)] }),
    lift({ visit_schedule: [visit('270 Days', 17)] }),
  ]
  const numbers = plannedVisits(lifts, byChecklist(16)).map(({ visit_no }) => visit_no)
  expect(numbers.slice(11, 17)).toEqual([12, 1, 2, 1, 2, 1])
  expect(numbers.slice(-2)).toEqual([16, 1])
  expect(plannedVisits([lifts[1]!], byChecklist(15)).at(-1)!.visit_no).toBe(2)
})

// An instalment due today counts and the one of March does not. Each row starts from the total of
// the row before.
test('adds up what a lift owes from its instalments until today', () => {
  const paid = ['2026-01-01', '2026-02-01', '2026-03-01'].map((payment_date) => ({
    payment_date,
    total_value: '1180.10',
  }))
  const rows = openingOutstanding([lift({ payment_table_dataset: paid })], 3, '2026-02-01')
  expect(rows.map(({ old_outstanding, new_outstanding }) => [old_outstanding, new_outstanding])).toEqual([
    ['0', '1180.1'],
    ['1180.1', '2360.2'],
  ])
})

// From 11 April 2026, one year and 11 months end on 10 March 2028, and 21 days remain.
test.each([
  ['2026-04-01', '2027-03-31', [1, 0, 0]],
  ['2026-04-11', '2028-03-31', [1, 11, 21]],
  ['2026-04-01', '2026-04-10', [0, 0, 9]],
])('returns the length of a period from %s to %s', (start, end, [years, months, days]) => {
  const length = lengthUpTo(start, end)
  expect(length).toEqual({ no_of_years: years, no_of_months: months, no_of_days: days })
  expect(chained([{ ...blankPeriod(start), ...length }])[0]!.end_date).toBe(end)
})
