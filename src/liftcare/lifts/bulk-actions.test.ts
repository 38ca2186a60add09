/*
 * Checks the rules for actions on several lifts without a page or a server: the calculated status,
 * which lifts can be selected together, whether an action may go ahead, and what the next page
 * receives. Lifts are written as short texts that `lift` and `lifts` turn into rows, so that a
 * table line shows a whole case. Days are passed in or follow from a fixed end date, so the
 * results do not depend on the current date.
 */
import { expect, test } from 'vitest'
import { amcStatus } from './amc-status'
import { checkCondition, handOver, mayChoose, type BulkAction, type ListedLift } from './bulk-actions'

// The limit lies at 90 days: 2027-03-22 less 90 days is 2026-12-22, which is before the given day,
// so "DFR". One day later the result is the day itself, so still "Live". Any status other than
// "Live" ignores the end date.
test.each([
  ['Live', '2026-12-23', 'ANR'],
  ['Live', '2026-12-23T00:00:00Z', 'ANR'],
  ['Live', '2026-12-22', 'Expiry'],
  ['Live', '2026-12-24', 'DFR'],
  ['Live', '2027-03-22', 'DFR'],
  ['Live', '2027-03-23', 'Live'],
  ['Live', null, 'Live'],
  ['Cancelled', '2026-12-22', 'Cancelled'],
  [null, '2026-12-22', '-'],
])('shows the status of a lift that is %s until %s as %s', (status, end, shown) => {
  expect(amcStatus(status, end, '2026-12-23')).toBe(shown)
})

test('quotations treat a contract as due for renewal later than the list does', () => {
  // With 60 days, 2027-02-20 leads back to 2026-12-22 and is due, while 2027-02-21 leads back to
  // the day itself and is not. With the default of 90 days both would be "DFR".
  const on = (end: string) => amcStatus('Live', end, '2026-12-23', 60)
  expect([on('2027-02-20'), on('2027-02-21')]).toEqual(['DFR', 'Live'])
})

/** Parses text such as "7 A DFR C1": lift 7 of customer A, with its status and contract. */
const lift = (text: string): ListedLift => {
  const [id, customer_id, status, contract_no] = text.trim().split(' ') as [string, string, string, string]
  // An underscore stands for the space in "Change Customer", because spaces separate the parts. A
  // contract number of "-" means that there is none.
  return { id: Number(id), customer_id, lift_status: status.replace('_', ' '), contract_no }
}
/**
 * Splitting an empty text would give one empty part, and `lift` would fail on its missing status.
 */
const lifts = (text: string) => (text ? text.split(',').map(lift) : [])

// Merging needs lifts of one customer, unless the status on either side is "Change Customer".
test.each<[string, string, BulkAction | null, boolean]>([
  ['1 A Approved -', '', null, false],
  ['1 A Approved -', '', 'Create Quotation', true],
  ['1 A Approved -', '2 A Live C1', 'Merge Contract', true],
  ['1 B Approved -', '2 A Live C1', 'Merge Contract', false],
  ['1 B Change_Customer -', '2 A Live C1', 'Merge Contract', true],
  ['1 B Approved -', '2 A Change_Customer -', 'Merge Contract', true],
])('whether %s can be selected together with "%s" for %s: %s', (one, chosen, action, may) => {
  expect(mayChoose(lift(one), lifts(chosen), action)).toBe(may)
})

const CREATED = 'Some Lifts have already Quotation or Contract'
const WHOLE = 'Please select all lifts based on Contract'

// Some lines break two rules and so fix which message wins: a "Live" lift is reported before an
// incomplete contract. Without an action the check fails with an empty message. A "Change
// Customer" lift may be merged without the rest of its contract, whereas a "DFR" one may not.
test.each<[BulkAction | null, string, string, string | true]>([
  [null, '', '', 'Please select lifts'],
  ['Renew Contract', '', '1 A DFR C1', 'Please select lifts'],
  [null, '1 A DFR C1', '', ''],
  ['Create Quotation', '1 A Approved -, 2 A LSD -', '3 A Approved -', true],
  ['Create Quotation', '1 A Approved -, 2 A Expiry C1', '', CREATED],
  ['Create Contract', '1 A Change_Customer -', '', CREATED],
  ['Renew Contract', '1 A DFR C1, 2 A DFR C1', '3 A DFR C1', WHOLE],
  ['Renew Contract', '1 A DFR C1, 2 A Expiry C1', '3 A DFR C2', true],
  ['Renew Contract', '1 A DFR C1, 2 A Live C1', '3 A DFR C1', 'Some Lifts Not applicable to Renew'],
  ['Merge Contract', '1 A Live C1, 2 A ANR C1', '', 'Please select lifts for more than one Contract'],
  ['Merge Contract', '1 A Live C1, 2 A DFR C2', '', true],
  ['Merge Contract', '1 A Live C1, 2 A DFR C2', '3 A DFR C2', WHOLE],
  ['Merge Contract', '1 A Live C1, 2 B Change_Customer C2', '3 B Live C2', true],
  ['Merge Contract', '1 A Live C1, 2 A Approved -', '', 'Some Lifts Not applicable to Merge'],
])('%s for %s, with "%s" also in the list: %s', (action, chosen, others, result) => {
  const selected = lifts(chosen)
  // The list has to contain the selected lifts as well as the others, as it does on the page.
  expect(checkCondition(action, selected, [...selected, ...lifts(others)])).toEqual(
    result === true
      ? { condition_flag: true, alert_message: '' }
      : { condition_flag: false, alert_message: result },
  )
})

// The lifts in the table above have no lift code, so there the same message ends without naming
// any.
test('says which lifts need a contract before they can join others', () => {
  const joining = { ...lift('2 A Approved -'), lift_code: 'L-141' }
  expect(checkCondition('Merge Contract', [lift('1 A Live C1'), joining], []).alert_message).toBe(
    'Some Lifts Not applicable to Merge. Choose "Create Contract" for L-141 first.',
  )
})

// 2027-03-23 less 89 days is 2026-12-24. The last line ties this to `amcStatus`, which must turn
// to "DFR" on the very day that the message promises.
test('says from which day a live lift can be renewed', () => {
  const live = { ...lift('1 A Live C1'), lift_code: 'L-901', amc_end_date: '2027-03-23' }
  expect(checkCondition('Renew Contract', [live], [live]).alert_message).toBe(
    'Some Lifts Not applicable to Renew. L-901 can be renewed from 24-12-2026.',
  )
  expect(amcStatus('Live', live.amc_end_date, '2026-12-24')).toBe('DFR')
})

test('passes the selected lifts and their customers to the next page', () => {
  const chosen = lifts('12 7 Live C1, 15 7 Live C1, 18 8 Change_Customer C2')
  expect(handOver('Create Contract', chosen.slice(0, 2))).toEqual({
    name: 'contract_create',
    query: { customer_Id: '7', lift_id: '12,15' },
  })
  // Two of the three lifts belong to customer 7, who must be passed only once.
  expect(handOver('Merge Contract', chosen).query).toEqual({ lift_ids: '12,15,18', customer_ids: '7,8' })
})
