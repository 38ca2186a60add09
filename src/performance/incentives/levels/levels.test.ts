/*
 * Checks what rating-based incentives pay, first by calling the calculation directly and then by
 * working through the screens that set, change and inactivate them. The screen tests act through a
 * client and read the rows of its backend afterwards, so they check what was stored and not just
 * what was shown. They follow employee 4, Imran Sheikh, who starts with an adhoc incentive of
 * 5000. The steps depend on their order, because a click needs the screen or dialog that the
 * previous one left.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { expected_change_loop, type LevelTerms } from './level-amounts'

/**
 * The ids differ from the positions 0 to 4, so a calculation that confused the two would give
 * other amounts.
 */
const levels = [11, 12, 13, 14, 15].map((id) => ({ id }))
const adhoc = { type_of_policy: 'adhoc', baselvl_amt: 1000, change_value: 100, threshold_performance: 13 }

// The terms of a case replace those in `adhoc`. Of a base of 1014.06, 12.5% is 126.7575, so the
// second level above the threshold pays 1267.575, which becomes 1267.58. A threshold that is not
// found counts as one step below the first level, which therefore already pays 1000 + 100. With a
// salary of 1200, 10% gives 120 and two months give 2400, and an empty change adds nothing to
// them.
test.each<[string, object, string[]]>([
  ['a fixed amount more for each level', {}, ['0.00', '0.00', '1000.00', '1100.00', '1200.00']],
  [
    'a percentage of the base more for each level',
    { base_incentive_toggle: true, change_value: '5' },
    ['0.00', '0.00', '1000.00', '1050.00', '1100.00'],
  ],
  [
    'a percentage of the base, with halves rounded up',
    { baselvl_amt: 1014.06, base_incentive_toggle: true, change_value: 12.5 },
    ['0.00', '0.00', '1014.06', '1140.82', '1267.58'],
  ],
  [
    'a threshold at the first level',
    { threshold_performance: '11' },
    ['1000.00', '1100.00', '1200.00', '1300.00', '1400.00'],
  ],
  [
    'a threshold that no longer exists',
    { threshold_performance: 99 },
    ['1100.00', '1200.00', '1300.00', '1400.00', '1500.00'],
  ],
  [
    'a percentage of the salary',
    { type_of_policy: 'percentage', percentage_of_salary: 10, change_value: null },
    ['0.00', '0.00', '120.00', '120.00', '120.00'],
  ],
  [
    'a number of monthly salaries',
    { type_of_policy: 'no_of_months', no_of_months_from_salary: '2', change_value: '' },
    ['0.00', '0.00', '2400.00', '2400.00', '2400.00'],
  ],
  ['nothing set', { baselvl_amt: null, change_value: null }, ['0.00', '0.00', '0.00', '0.00', '0.00']],
])('calculates what each level pays: %s', (_, terms, amounts) => {
  // The terms come last so that a case can also replace a default with null.
  const all = { ...adhoc, average_salary: '1200.00', ...terms } as LevelTerms
  expect(expected_change_loop(all, levels)).toEqual(amounts)
})

test('saves the incentive of a selected employee once it has a threshold', async () => {
  const client = await openClient('/set_incentive?employee_id=4')
  await client.see('Set Incentive (1)')
  await client.fill('Base Level Incentive Amt', '3000')
  await client.click('Set Incentive (1)')
  await client.see('3,000.00')
  const set = async () => (await client.beside('Set Incentive (1)')).click('Set Incentive (1)')
  await set()
  await (await client.beside('Please Fill All Details')).click('ok')
  await client.choose('Threshold Performance of Imran Sheikh', '3-4')
  // The threshold is the fourth level. No change value was entered, so the fifth level pays the
  // same 3000.
  await client.see('0.00 0.00 0.00 3,000.00 3,000.00')
  await set()

  await (await client.beside('Saved Successfully!')).click('ok')
  await client.at('/incentive_detail')
  const own = client.backend.rows('incentive_detail').filter(({ employee_id }) => employee_id === 4)
  // The former incentive stays as an inactive row, so saving must add a row and not overwrite the
  // old one.
  expect(own.map(({ active, base_amount }) => [active, base_amount])).toEqual([
    [false, 5000],
    [true, 3000],
  ])
})

test('keeps the current incentive until its change of type is saved', async () => {
  const client = await openClient('/incentive_detail')
  await client.see('Vikram Nair')
  await client.click('Adhoc')
  await client.click('Select Imran Sheikh')
  await client.click('Change Type')
  const change = await client.beside('Change Type of Policy')
  await change.click('% of salary')
  await change.click('Change')
  const own = () =>
    client.backend
      .rows('incentive_detail')
      .filter(({ employee_id, active }) => employee_id === 4 && active)
      .map(({ type_of_policy, base_amount }) => [type_of_policy, base_amount])
  const set = async () => (await client.beside('Set Incentive (1)')).click('Set Incentive (1)')
  // `withType` clears the amounts, so this first attempt has no percentage and is refused. The
  // adhoc row must still be active after it.
  await set()
  await (await client.beside('Please Fill All Details')).click('ok')
  expect(own()).toEqual([['adhoc', 5000]])
  await client.fill('% of salary of Imran Sheikh', '10')
  await set()
  await client.see('Changed Type Successfully')
  // The saved base is the calculated amount: 4000 is 10% of a salary of 40,000.
  expect(own()).toEqual([['percentage', 4000]])
})

test('ends the pay-out dates of inactivated incentives', async () => {
  const client = await openClient('/incentive_detail')
  const dates = () => client.backend.rows('frequency_detail').filter((row) => row.employee_id === 4)
  // Without this check, the last expectation would also pass for an employee with no dates at all.
  expect(dates().some(({ active }) => active)).toBe(true)
  await client.see('Vikram Nair')
  await client.click('Adhoc')
  await client.click('Select Imran Sheikh')
  await client.click('Inactivate (1)')
  // The dates end in a request of their own. It fails after the incentives are inactivated, so the
  // second "Yes" has to finish the work.
  client.fail('GET', 'tapi/frequency_detail/update')
  await client.click('Yes')
  await client.see('The incentives are inactivated, but their pay-out dates have not ended.')
  await client.click('Yes')
  await client.see('Inactivated Incentive Successfully')
  expect(dates().every(({ active }) => !active)).toBe(true)
})

test('keeps the pay-out dates of an employee who has another incentive', async () => {
  const backend = createBackend()
  // The id is left out so that the copy becomes a second incentive of the same employee.
  const { id: _, ...own } = backend.row('incentive_detail', { employee_id: 4 })
  backend.insert('incentive_detail', { ...own, type_of_policy: 'percentage', percentage: 10 })
  const client = await openClient('/incentive_detail', { backend })
  await client.see('Vikram Nair')
  await client.click('Adhoc')
  await client.click('Select Imran Sheikh')
  await client.click('Inactivate (1)')
  await client.click('Yes')
  await client.see('Inactivated Incentive Successfully')
  const dates = backend.rows('frequency_detail').filter((row) => row.employee_id === 4)
  // `ratingPay` matches periods to a payee by employee alone, so the dates still serve the
  // percentage incentive that remains.
  expect(dates.some(({ active }) => active)).toBe(true)
})
