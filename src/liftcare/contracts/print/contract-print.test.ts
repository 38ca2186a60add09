/*
 * Checks the printed contract at two levels. Some tests open it through the client and look for
 * visible text, including when the backend withholds data. The others call `ContractNew` with
 * small hand-made answers and search the blocks it returns as JSON, so their expectations depend
 * on the order of keys and cells. The helpers for numerals and terms are tested by themselves.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { ContractNew, contractTerm } from './contract-print'
import { getRoman } from './roman'

test('numbers sections with Roman numerals', () => {
  // Covers zero, which gives an empty text, and the subtractive forms such as IV, IX and XIV.
  expect([0, 3, 4, 9, 14, 1994].map(getRoman)).toEqual(['', 'III', 'IV', 'IX', 'XIV', 'MCMXCIV'])
})

// The end date belongs to the term, so 1 April to 31 March is a full year. Eighteen months give an
// empty text and are not rounded to a year.
test('prints the term only if it consists of whole years', () => {
  expect(contractTerm('2024-04-01', '2025-03-31')).toBe('1 year')
  expect(contractTerm('2024-04-01', '2027-03-31')).toBe('3 years')
  expect(contractTerm('2024-01-01', '2024-12-31')).toBe('1 year')
  expect(contractTerm('2024-01-01', '2024-06-30')).toBe('')
  expect(contractTerm('2024-01-01', '2025-06-30')).toBe('')
})

test('prints the lifts of a contract, their prices and the services', async () => {
  const client = await openClient('/Contract')
  await client.click('Convert to pdf CN-1202')
  await client.see('I. Lifts and prices')
  for (const text of [
    'City Records Office',
    '89,208.00',
    'Payment Frequency',
    'Northstar',
    'Preventive maintenance',
    'Taxes are extra',
  ])
    await client.see(text)
})

test('takes the customer from the record if needed, and leaves out lifts and payments that it does not get', async () => {
  const backend = createBackend()
  // Passes requests on to the real handler and changes just the answer for the pdf. Serialising
  // drops the undefined fields, so the client sees no customer name at all, while the lift details
  // arrive as null.
  const handle: typeof backend.handle = async (request) => {
    const answer = await backend.handle(request)
    if (!request.url.includes('contract_pdf/')) return answer
    const body = JSON.parse(String(answer.body))
    Object.assign(body.contract_details, { customername: undefined, cust_code: undefined })
    body.lift_details = null
    return { ...answer, body: JSON.stringify(body) }
  }
  const client = await openClient('/Contract', { backend: { ...backend, handle } })
  await client.click('Convert to pdf CN-1202')
  await client.see('For City Records Office')
  await client.click('Back')
  // Set after the first visit, which needed this record for the customer's name. On the second
  // visit the prices must still be printed, with a message in place of the payments and terms.
  client.fail('GET', 'tapi/contract_details_edit')
  await client.click('Convert to pdf CN-1202')
  await client.see('Payments and terms could not be loaded.')
  await client.see('89,208.00')
})

/**
 * The smallest answer used here; each test spreads it and overrides the parts it is about.
 */
const printed = {
  data: [{ lift_code: 'L-1' }],
  lift_details: [],
  contract_details: { contract_no: 'CN-1' },
  scopeofwork: null,
}

// The negative lookahead demands that the heading appears nowhere. That works because the JSON is
// a single line, which `.` can cross from start to end.
test.each([
  ['text', 'Oiling every month', /Scope of work.*Oiling every month/],
  ['rows without the known fields', [{ work: 'Oiling' }], /^(?!.*Scope of work)/],
  ['one row without the known fields', { work: 'Oiling' }, /^(?!.*Scope of work)/],
])('prints a contract whose scope of work consists of %s', (_, scopeofwork, expected) => {
  const blocks = ContractNew({ ...printed, scopeofwork, record: {} } as never, 'North Plant')
  expect(JSON.stringify(blocks)).toMatch(expected)
})

// The two rows start on different days. The period runs from the earlier start, 1 April 2026, to
// 31 March 2027, which makes the term one year.
test('covers all lifts, and names them where their texts differ', () => {
  const data = [
    { policy_name: 'Comprehensive', start_date: '2026-06-01', end_date: '2027-03-31' },
    { policy_name: 'Labour only', start_date: '2026-04-01', end_date: '2027-03-31' },
  ]
  const lift = { lift_category: 'Passenger', exclusion: null }
  const lift_details = [
    { ...lift, lift_code: 'L-1', inclusion: 'All parts' },
    { ...lift, lift_code: 'L-2', inclusion: 'Labour' },
    { ...lift, lift_code: 'L-3', inclusion: 'All parts' },
  ]
  const record = { payment_schedule: { work_order_no: 'WO-9' } }
  const text = JSON.stringify(ContractNew({ ...printed, data, lift_details, record } as never, 'North Plant'))
  // L-1 and L-3 have the same inclusions, so they share one entry and L-2 gets its own. The
  // category is equal for the three lifts and is printed without naming them.
  for (const part of [
    '["Term","1 year"],["Period","01-04-2026 to 31-03-2027"]',
    '["Type of Contract","Comprehensive, Labour only"]',
    'Lift category"},{"text":"Passenger"}',
    '{"text":"L-1, L-3","strong":true},{"text":"All parts"},{"text":"L-2","strong":true}',
    '["Work Order No","WO-9"]',
  ])
    expect(text).toContain(part)
  // The exclusions are null for every lift, so their heading must be left out too.
  expect(text).not.toContain('Not included')
})

test('keeps the signatures on one page with what comes before them', () => {
  const term = (id: number) => ({ id, term: `Term ${id}` })
  // Returns the last block alone, which is where the signatures must be.
  const endOf = (terms: object[]) => {
    const record = { terms: terms.length ? [{ name: 'General', terms_and_conditions: terms }] : [] }
    return JSON.stringify(ContractNew({ ...printed, record } as never, 'North Plant').at(-1))
  }
  // The anchor at the start shows that only the last term is held together with the signatures;
  // the first may stay on an earlier page.
  expect(endOf([term(1), term(2)])).toMatch(/^{"together":\[{"text":"2. Term 2"},.*For North Plant/)
  // Without terms, the block with the total comes before the signatures and is kept with them
  // instead.
  expect(endOf([])).toMatch(/^{"together":.*"Total".*For North Plant/)
})
