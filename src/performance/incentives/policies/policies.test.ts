/*
 * Tests the slab arithmetic and the checks on policy terms as plain functions, then drives the
 * policy pages through a test client. The page tests click and type by visible label. Where saving
 * matters, they also read the sent requests or the backend's rows, so a success message alone does
 * not pass. Forced failures hit one request, which lets a repeated click show how the page
 * recovers.
 */
import { expect, it, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { fixedAmount, newTerms, termsFault } from './policy-terms'
import { boundsFault, buildSlabs, slabAmount, type Slab, type Typed } from './slabs'

/**
 * An open last slab ends in a bare dash, so 41 without an upper limit reads "41-". Negative limits
 * keep their sign, which gives "-15--5.99".
 */
const written = (slabs: Slab[]) => slabs.map(({ from_slab, to_slab }) => `${from_slab}-${to_slab ?? ''}`)

// For -15, 5 and 10 the first edge is -5, giving -15 to -5.99. The next slab starts one higher at
// -4 and reaches 5, so it stays open. An empty string means that no slabs are built: a zero or
// missing limit, a missing or negative interval, a fraction, or more than 500 steps.
test.each<[Typed, Typed, Typed, string]>([
  [10, 50, 10, '10-20.99 21-30.99 31-40.99 41-'],
  ['1', '100', '25', '1-26.99 27-51.99 52-76.99 77-'],
  [10, 21, 10, '10-20.99 21-'],
  [100, 400, 100, '100-200.99 201-300.99 301-'],
  // A range that one interval covers is a single slab.
  [10, 20, 10, '10-'],
  [-15, 5, 10, '-15--5.99 -4-'],
  [0, 50, 10, ''],
  [10, '', 10, ''],
  [10, 50, null, ''],
  [10, 50, -5, ''],
  [10.5, 50, 10, ''],
  [1, 502, 1, ''],
])('divides the range from %s to %s by %s into these slabs: "%s"', (min, max, interval, slabs) =>
  expect(written(buildSlabs(min, max, interval)).join(' ')).toBe(slabs),
)

test('rejects invalid limits of slabs', () => {
  // A missing or zero interval is no fault here, because the fields may still be incomplete. From
  // 1 to 501 by 1 is exactly 500 steps and passes, while 502 makes 501. The fraction is reported
  // although the interval is empty, as that check runs first.
  const faults = [
    [10, 50, null],
    [10, 50, 0],
    [1, 501, 1],
    [1, 502, 1],
    [10, 50, '-5'],
    [10, 50.5, ''],
    [50, 10, 5],
  ].map(([min, max, interval]) => boundsFault(min!, max!, interval!))
  expect(faults).toEqual([
    undefined,
    undefined,
    undefined,
    'At most 500 slabs',
    'The interval must be above 0',
    'Whole numbers only',
    'Max Slabs must not be below Min Slabs',
  ])
})

test('calculates a percentage of the threshold, or of the selected limit of a slab', () => {
  // 12.5 % of 80 is 10.00, and the separate amount of 99 is ignored. A fixed value does the
  // reverse and uses only the amount.
  expect(fixedAmount('fixed_percentage', 80, '12.5', 99)).toBe('10.00')
  expect(fixedAmount('fixed_percentage', null, 10, 99)).toBe('0.00')
  expect(fixedAmount('fixed_value', 80, 10, '99')).toBe(99)
  // This range gives exactly two slabs, 10 to 20.99 and 21 without an upper limit. Half of 20.99
  // is 10.495, expected as 10.5. The open slab has no maximum, so both choices use 21 and give
  // 10.5.
  const [first, last] = buildSlabs(10, 21, 10).map((slab) => ({ ...slab, incentive_percentage: '50' }))
  const amounts = [first!, last!].flatMap((slab) => [slabAmount(slab, 'min'), slabAmount(slab, 'max')])
  expect(amounts).toEqual([5, 10.5, 10.5, 10.5])
})

test('requires every amount and percentage', () => {
  const terms = { ...newTerms('slabs_value', []), min: 10, max: 50, interval: 10 }
  expect(termsFault(terms)).toBe('Please Fill All Details')
  // Zero is a valid amount. Only a blank one is refused, so a policy that pays nothing has to be
  // entered deliberately.
  const slabs = buildSlabs(10, 50, 10).map((slab) => ({ ...slab, incentive_amount: 0 }))
  const built = { ...terms, slabs, slabsFor: [10, 50, 10] }
  // Limits are compared as numbers, so "50.0" still matches the 50 used to build the slabs. A
  // maximum of 90 does not match, and the old slabs must not be saved under it.
  expect(termsFault({ ...built, max: '50.0' })).toBeUndefined()
  expect(termsFault({ ...built, max: 90 })).toBe('Press "Process" to renew the slabs')
  expect(termsFault({ ...built, slabs: buildSlabs(10, 50, 10) })).toBe('Slab 1: Enter a number')
  const fixed = { ...terms, type: 'fixed_value', threshold: '90' } as const
  expect(termsFault(fixed)).toBe('Incentive Amount: Enter a number')
  expect(termsFault({ ...fixed, threshold: '', amount: 5 })).toBe('Threshold %: Enter a number')
  expect(termsFault({ ...fixed, amount: 0 })).toBeUndefined()
})

it('shows what a policy pays when it is edited, and does not save empty amounts', async () => {
  const client = await openClient('/incentive_policy')
  const edit = async (name: string) => {
    await client.click(`Select ${name}`)
    await client.click('Edit (1)')
  }
  // The emptied amount is refused in a dialog that names the employee. The form stays open, so the
  // next steps correct it in place.
  await edit('Imran Sheikh')
  await client.fill('Incentive Amount of Imran Sheikh', '')
  await client.click('Update Incentive')
  await (await client.beside('Imran Sheikh: Enter a number')).click('ok')
  await client.fill('Incentive Amount of Imran Sheikh', '2600')
  // Dates are typed day first and stored as year, month, day, so this becomes 2026-12-01.
  await client.fill('Effective From of Imran Sheikh', '01-12-2026')
  await client.click('Update Incentive')
  await (await client.beside('Saved Successfully!')).click('ok')

  await client.click('Slabs Value')
  await edit('Gopal Verma')
  expect(await client.valueOf('91 %, 100.99 %, Incentive Amount')).toBe('2000')
  await client.fill('91 %, 100.99 %, Incentive Amount', '2200')
  await (await client.beside('Base Level Target')).click('Set Incentive')
  await client.see('Saved Successfully!')
  // Filtering on active rows leaves out the policies and slabs that the edit has replaced.
  const paid = (table: string, name: string) =>
    client.backend
      .rows(table)
      .filter(({ emp_id, active }) => active && emp_id === client.backend.row('employee', { name }).id)
      .map(({ incentive_amount }) => incentive_amount)
  expect(paid('non_appraisal_incentive', 'Imran')).toEqual([2600])
  expect(client.backend.row('non_appraisal_incentive', { incentive_amount: 2600 })).toMatchObject({
    effective_from: '2026-12-01',
  })
  // Only the middle slab was changed, but saving writes a row for each slab, so the other two must
  // keep their amounts.
  expect(paid('non__appraisal__slabs', 'Gopal')).toEqual([1000, 2200, 3000])
})

it('warns if policies have ended but were not replaced, and replaces them on the next attempt', async () => {
  const client = await openClient('/incentive_policy')
  await client.click('Select Imran Sheikh')
  await client.click('Change Type')
  const change = await client.beside('Change Type of Policy')
  await change.click('Slabs %')
  await change.click('Change')
  await client.fill('Min Slabs', '10')
  await client.fill('Max Slabs', '21')
  await client.fill('Interval', '10')
  await client.click('Process')
  await client.fill('10 %, 20.99 %, Incentive %', '50')
  // Building the same slabs again keeps what was entered.
  await client.click('Process')
  await client.click('Copy 10 %, 20.99 % Incentive % to all below')

  const set = async () => (await client.beside('Base Level Target')).click('Set Incentive')
  const lists = () => client.sent('GET', 'tapi/non_appraisals_employee_kpi_multi_filter').length
  const before = lists()
  // The response is lost, so the page cannot tell whether the server ended the policies. It says
  // "may have" and loads the list again.
  client.loseResponse('GET', 'tapi/non_appraisals_based_bulk_inactivation')
  await set()
  await client.see('The previous policies may have ended.')
  expect(lists()).toBeGreaterThan(before)
  // This attempt gets past ending the policies before the insert fails, so the message becomes
  // definite.
  client.fail('POST', 'tapi/non_appraisal_incentive_multiple_insert')
  await set()
  await client.see('The previous policies have ended.')
  // Now the policy itself is stored but its slabs are not. The last attempt must replace that
  // incomplete policy instead of adding a second one.
  client.fail('POST', 'tapi/non__appraisal__slabs_multiple_insert')
  await set()
  await client.see('The previous policies have ended.')
  await set()
  await (await client.beside('Saved Successfully!')).click('ok')

  const own = client.backend
    .rows('non_appraisal_incentive')
    .filter(({ emp_id, active }) => emp_id === 4 && active)
  // Matching against a list of one also checks the length, so no policy from the failed attempt is
  // still active.
  expect(own).toMatchObject([{ type: 'slabs_percentage', min_slabs: 10, slabs_percentage_on: 'min' }])
  const slabs = client.backend
    .rows('non__appraisal__slabs')
    .filter(({ emp_id, active }) => emp_id === 4 && active)
  // Both slabs must point to the surviving policy. The percentage applies to the lower limit: 50 %
  // of 10 is 5, and 50 % of 21 is 10.5.
  expect(slabs).toMatchObject([
    { non_app_inc_id: own[0]!.id, from_slabs: 10, to_slabs: 20.99, incentive_amount: 5 },
    { non_app_inc_id: own[0]!.id, from_slabs: 21, to_slabs: null, incentive_amount: 10.5 },
  ])
})

it('shows the slabs of a policy, and after a search keeps selected only rows of the open tab', async () => {
  const client = await openClient('/incentive_policy')
  await client.see('Imran Sheikh')
  await client.click('Slabs %')
  await (await client.beside('Manoj Gupta')).click('View')
  await client.see('100.99')
  await client.click('Back')

  await client.click('Select Manoj Gupta')
  await client.see('Inactivate (1)')
  // Most policies are fixed ones, so the search opens their tab.
  await client.click('Search')
  // The selected policy belongs to the "Slabs %" tab, which is no longer open, so the selection
  // drops to none.
  await client.see('Inactivate (0)')
})

it('ends the pay-out dates of inactivated policies', async () => {
  const client = await openClient('/incentive_policy')
  const { backend } = client
  const { id: emp_id } = backend.row('employee', { name: 'Imran' })
  const dates = () => backend.rows('non__appraisal__pay__out').filter((row) => row.emp_id === emp_id)
  // Without an active date at the start, the final check would pass on an empty list.
  expect(dates().some(({ active }) => active)).toBe(true)
  await client.click('Select Imran Sheikh')
  await client.click('Inactivate (1)')
  client.fail('GET', 'tapi/non_appraisals_pay_out_detail_update')
  await client.click('Yes')
  await client.see('The policies are inactivated, but their pay-out dates have not ended.')
  // The dialog is still open after the partial failure, and confirming again completes the
  // remaining step.
  await client.click('Yes')
  await client.see('Inactivated Incentive Successfully')
  expect(dates().every(({ active }) => !active)).toBe(true)
})

it('gives each selected employee a policy on each selected KPI', async () => {
  const client = await openClient('/set_incentive?tab_selection=kpi_based&employee_id=10')
  await client.see('Employees chosen: 1 (Gopal Verma), KPIs: 0')
  await client.click('Set Incentive')
  await (await client.beside('Try Again Later!')).click('ok')
  await client.click('Farah Khan')
  await client.click('KPI-7 - Call-backs')
  await client.click('KPI-6 - Visits done')
  await client.fill('Threshold %', '90')
  await client.fill('Incentive Amount', '700')
  await client.click('Set Incentive')
  await client.see('Saved Successfully!')
  const [request] = client.sent('POST', 'tapi/non_appraisal_incentive_multiple_insert')
  const { non__appraisal__incentive: sent } = request!.body as {
    non__appraisal__incentive: { emp_id: number; kpi_id: number }[]
  }
  // Pairs are grouped by KPI in the order of clicking, with the employee from the address first in
  // each group: two KPIs times two employees give four policies.
  expect(sent.map(({ emp_id, kpi_id }) => [kpi_id, emp_id])).toEqual([
    [7, 10],
    [7, 9],
    [6, 10],
    [6, 9],
  ])
  expect(sent[0]).toMatchObject({ type: 'fixed_value', incentive_amount: 700, incentive_percentage: null })

  // They stay selected, also while a search for the next employee hides them.
  await client.click('ok')
  await client.click('Search Employee Name')
  await client.fill('Search', 'Imran')
  await client.click('Imran Sheikh')
  expect(client.offers('Farah Khan')).toBe(false)
  await client.see(
    'Employees chosen: 3 (Gopal Verma, Farah Khan, Imran Sheikh), KPIs: 2 (KPI-7 - Call-backs, KPI-6',
  )
})

test('asks before it saves incentives for employees who do not have the KPI', async () => {
  const client = await openClient('/set_incentive?tab_selection=kpi_based&employee_id=10')
  await client.click('Farah Khan')
  await client.click('KPI-11 - Orders won')
  await client.click('KPI-6 - Visits done')
  await client.fill('Threshold %', '90')
  await client.fill('Incentive Amount', '700')
  await client.click('Set Incentive')
  await client.see('These people are not measured by the KPI')
  // Only the missing combination is listed. Farah Khan has KPI-6, so that pair must not appear.
  expect(client.reads('Farah Khan, KPI-11 - Orders won')).toBe(true)
  expect(client.reads('Farah Khan, KPI-6')).toBe(false)
  // Nothing may be sent until the user confirms.
  expect(client.sent('POST', 'tapi/non_appraisal_incentive_multiple_insert')).toEqual([])
  await client.click('Set anyway')
  await client.see('Saved Successfully!')
})
