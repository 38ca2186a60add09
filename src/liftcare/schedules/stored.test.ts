/*
 * Checks how a server response becomes the lifts, periods, visits and payment choices that pages
 * work with. The tests share one sample response and its lists, and replace only the parts that
 * they are about. Its ids and empty fields are chosen to reach the fallbacks, so changing a shared
 * value can affect several tests.
 */
import { expect, test } from 'vitest'
import { loadedAgreement, rowsIn, type StoredAgreement } from './stored'

/**
 * Lacks the payment term 7 and the tax 5 to which `answer` refers, so that neither can be found.
 */
const lists = {
  paymentTerms: [{ id: 1, term: 'In Advance' }],
  taxes: [{ id: 1, taxper: 12 }],
  renewalTypes: [{ id: 3, renewaltype: 'Paid' }],
}
/**
 * Has 18 paid months but only 1 whole year, as a saved period of 1.5 years does.
 */
const period = {
  lift_id: 8,
  renewal_type_id: 3,
  no_of_years: 1,
  no_of_months: 0,
  no_of_days: 0,
  total_month: 18,
  amc_start_date: '2026-04-01',
  end_date: '2027-09-30',
  basic_value: 1800,
  per_month: 100,
  hike: 0,
  previous_per_month: '90.00',
}
const lift = {
  id: 8,
  lift_code: 'L-8',
  policy_name: 'Full',
  building_name: null,
  block_name: 'A',
  lift_make_name: null,
  route_no: null,
  sales_tcv: null,
  contract_id: null,
  contract_no: null,
}
/**
 * Lift 9 has no period, which shows that rows are matched to lifts by id and not by place.
 */
const answer: StoredAgreement<object> = {
  data: {},
  terms: [
    { name: 'General', terms_and_conditions: [] },
    { name: 'Taxes', terms_and_conditions: [{ id: 6, term: 'Extra' }] },
  ],
  lift_dataset: [lift, { ...lift, id: 9 }],
  amc_period: [period],
  payment_details: [],
  consolidate_payment: [],
  payment_schedule: {
    payment_start_date: '2026-04-01',
    payment_end_date: '2027-09-30',
    payment_frequency: 'Monthly',
    payment_term_id: 7,
    tax_id: 5,
    year_type: null,
    credit_days: null,
    basic_value: 1800,
    total_value_with_tax: 2124,
  },
}
/**
 * These dates lie before the lift's period, so the visit dates can only be right if they follow
 * the visit's own span.
 */
const visit = {
  lift_id: 8,
  visit_type_id: 2,
  visit_type_name: 'Service',
  frequency_id: 3,
  frequency_name: 'Quarterly',
  amc_date_add: 10,
  start_date: '2024-04-01',
  end_date: '2025-03-31',
}

test('keeps payment terms and taxes that are no longer in their lists', () => {
  const { payment, terms } = loadedAgreement(answer, [], lists)
  // The missing tax rate is worked out from the totals: 2124 - 1800 = 324, which is 18 percent of
  // 1800. Only the id of the payment term is left, so its text is empty.
  expect(payment).toMatchObject({
    payment_term_id: { id: 7, term: '' },
    tax_mstr_id: { id: 5, taxper: 18 },
    paymentYrRadio: 'moving',
    credit_days: 0,
  })
  expect(terms.map(({ name }) => name)).toEqual(['Taxes'])
})

test('finds inactive payment terms and renewal types', () => {
  const former = {
    paymentTerms: [{ id: 7, term: 'After Completion' }],
    renewalTypes: [{ id: 3, renewaltype: 'Free' }],
  }
  // The active renewal types are emptied because they are searched first, and "Paid" has the same
  // id 3.
  const { payment, lifts: read } = loadedAgreement(answer, [], { ...lists, renewalTypes: [], former })
  expect(payment.payment_term_id).toEqual(former.paymentTerms[0])
  expect(read[0]!.amc_dataset[0]!.renewal_type_id).toEqual(former.renewalTypes[0])
})

// A missing list in an approved record stays undefined, so that it cannot pass for a record
// without rows. Null means no rows whatever the status.
test.each([
  ['Quotation Incomplete', null, []],
  ['Contract Incomplete', undefined, []],
  ['Contract Approved', null, []],
  ['Contract Approved', undefined, undefined],
])('reads the rows of a record "%s" for which the server sends %s', (status, sent, read) => {
  const none = sent as never
  const lists = { amc_period: none, payment_details: none, consolidate_payment: none }
  const visits = [{ id: 8, visit_schedule: none }]
  expect(rowsIn({ ...answer, ...lists, data: { status } }, visits)).toEqual({
    amc_period: read,
    payment_details: read,
    consolidate_payment: read,
    visits: [{ id: 8, visit_schedule: read }],
  })
  // Here the whole list of visits is missing, not just the visits of one lift.
  expect(rowsIn({ ...answer, data: { status } }, none).visits).toEqual(read)
})

test('restores the years of periods as they were typed, and the dates of visits', () => {
  const [first, second] = loadedAgreement(answer, [{ id: 8, visit_schedule: [visit] }], lists).lifts
  // 18 months / 12 gives the 1.5 years. As the period has paid months, the next one begins the day
  // after its end. The first visit is 10 days after the visit's own start, and the others follow
  // every three months.
  expect(first).toMatchObject({
    building_name: '-',
    previous_contract_per_month: '90.00',
    total_end_date: '2027-09-30',
    amc_dataset: [{ no_of_years: 1.5, end_date1: '2027-10-01', renewal_type_id: { renewaltype: 'Paid' } }],
    visit_schedule: [{ frequency_dates: ['2024-04-11', '2024-07-11', '2024-10-11', '2025-01-11'] }],
  })
  expect(second).toMatchObject({ amc_dataset: [], visit_schedule: [], total_end_date: null })
})

test('sorts periods and instalments by date', () => {
  const day = (amc_start_date: string | null, end_date: string | null, hike = 0) => ({
    ...period,
    amc_start_date,
    end_date,
    hike,
  })
  const instalment = { lift_id: 8, basic_value: 1, tax_amount: 0, total_value: 1, tds_value: '1' }
  const due = (payment_date: string, due_date: string) => ({ ...instalment, payment_date, due_date })
  // The undated period comes first with a different previous price. The lift takes that price from
  // its first period after sorting, so "1" instead of "90.00" would mean that it was read too
  // early. The hikes 1 and 2 tell apart two periods with equal dates, which must keep the order in
  // which they were sent.
  const amc_period = [
    { ...day(null, null), previous_per_month: '1' },
    day('2027-04-01', '2028-03-31'),
    day('2026-04-01', '2027-03-31', 1),
    day('2026-04-01', '2027-03-31', 2),
  ]
  // Two instalments share a payment date, so their due dates decide. The numbers are given after
  // sorting and therefore follow the new order.
  const payment_details = [
    due('2026-07-01', '2026-07-11'),
    due('2026-04-01', '2026-04-21'),
    due('2026-04-01', '2026-04-11'),
  ]
  const [lift] = loadedAgreement({ ...answer, amc_period, payment_details }, [], lists).lifts
  expect(lift!.amc_dataset.map(({ amc_start_date, hike }) => [amc_start_date, hike])).toEqual([
    ['2026-04-01', 1],
    ['2026-04-01', 2],
    ['2027-04-01', 0],
    [null, 0],
  ])
  expect(lift).toMatchObject({ previous_contract_per_month: '90.00' })
  expect(lift!.payment_table_dataset.map(({ sno, due_date }) => [sno, due_date])).toEqual([
    [1, '2026-04-11'],
    [2, '2026-04-21'],
    [3, '2026-07-11'],
  ])
})
