/*
 * Checks how pay-out periods are named, dated and grouped, and then how the frequency page saves
 * them when requests fail or others make changes. A change of frequency takes two requests, one
 * that ends the current periods and one that stores the new ones, so the screen tests interrupt
 * either of them and save again. They then compare the active and the ended rows in the backend,
 * which shows whether a retry left duplicates or gaps. Ended periods stay stored as history.
 */
import { expect, it, test } from 'vitest'
import { signIn } from '../../../../backend/testing'
import { openClient } from '../../../../test/client'
import { dayjs, shownDate, STORED_DATE, utcToday } from '@/kit/values/dates'
import { groupPayouts, type Payout } from './group-payouts'
import { batchTag, copyPeriodDates, payPeriods, type PayFrequency } from './periods'

/**
 * The year starts in April: `mnthid` counts from there, while `monthno` is the calendar number.
 * For January the index is 9, so (9 + 3) % 12 + 1 gives 1.
 */
const months = 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar'
  .split(' ')
  .map((monthname, index) => ({ mnthid: index + 1, monthno: ((index + 3) % 12) + 1, monthname }))

test('returns the periods of a frequency, each with its last month', () => {
  const named = (type: PayFrequency | null) =>
    payPeriods(type, months).map(({ sub_type, month }) => `${sub_type} ${month}`)
  expect(named(null)).toEqual([])
  expect(named('yearly')).toEqual(['Y1 mar'])
  expect(named('halfyearly')).toEqual(['H1 sep', 'H2 mar'])
  expect(named('quarterly')).toEqual(['Q1 jun', 'Q2 sep', 'Q3 dec', 'Q4 mar'])
  expect(named('monthly')).toHaveLength(12)
  expect(named('monthly')[0]).toBe('Apr apr')
})

// Later dates are counted from the first one, not from the one before, so 31-01 gives 28-02 and
// then 31-03 again. The year decides the length of February: 29-02 in 2028, but 28-02 in 2026. A
// first date of 29-02 in 2026 is kept as typed but counts as the 28th, which gives 28-05. An empty
// first date leaves the other dates as they were.
test.each([
  ['quarterly', '15-04', 2026, '15-04 15-07 15-10 15-01'],
  ['halfyearly', '31-08', 2026, '31-08 28-02'],
  ['monthly', '31-01', 2026, '31-01 28-02 31-03 30-04 31-05 30-06 31-07 31-08 30-09 31-10 30-11 31-12'],
  ['monthly', '31-01', 2028, '31-01 29-02 31-03 30-04 31-05 30-06 31-07 31-08 30-09 31-10 30-11 31-12'],
  ['quarterly', '29-02', 2026, '29-02 28-05 28-08 28-11'],
  ['quarterly', '', 2026, ' 01-01 01-01 01-01'],
] as const)('calculates %s dates that begin with "%s" in %i', (type, first, year, dates) => {
  // The periods start with a date of their own, which shows whether copying replaces it or leaves
  // it.
  const periods = payPeriods(type, months).map((period) => ({ ...period, date: '01-01' }))
  periods[0]!.date = first
  const copied = copyPeriodDates(periods, type, new Date(year, 5, 1))
  expect(copied.map(({ date }) => date).join(' ')).toBe(dates)
})

test('names a batch after the current time, without padding', () => {
  // Months count from 0 in `Date`, so 3 is April and appears as 4.
  expect(batchTag('frequency_', new Date(2024, 3, 9, 14, 5, 7, 31))).toBe('frequency_2024_4_9_14_5_7_31')
})

test('groups the periods of a payee, and separates replaced ones by batch', () => {
  const row = (id: number, employee_id: number, sub_type: string, unique_string: string) =>
    ({ id, employee_id, sub_type, unique_string, type: 'halfyearly', date: '15-10' }) as unknown as Payout & {
      employee_id: number
    }
  // The ids are out of order on purpose: groups keep the order in which they first appear, but the
  // periods within a group are sorted by id.
  const rows = [
    row(4, 7, 'H2', 'new'),
    row(9, 8, 'H1', 'new'),
    row(3, 7, 'H1', 'new'),
    row(1, 7, 'H1', 'old'),
  ]
  const grouped = (...keys: ('employee_id' | 'unique_string')[]) =>
    groupPayouts(rows, keys).map(({ employee_id, period_array }) => [
      employee_id,
      ...period_array.map(({ frequency_id }) => frequency_id),
    ])
  expect(grouped('employee_id')).toEqual([
    [7, 1, 3, 4],
    [8, 9],
  ])
  // The batch in the key keeps the replaced period 1 apart from 3 and 4, which were saved
  // together.
  expect(grouped('employee_id', 'unique_string')).toEqual([
    [7, 3, 4],
    [8, 9],
    [7, 1],
  ])
})

/**
 * Returns the day that is `offset` days from today, in the stored format.
 */
const day = (offset: number) => dayjs().add(offset, 'day').format(STORED_DATE)

/**
 * Returns both active and ended periods, as they are stored at the time of the call.
 */
const periodsOf = (client: Awaited<ReturnType<typeof openClient>>, name: string) => {
  const employee = client.backend.rows('employee').find((row) => row.name === name)
  return client.backend.rows('frequency_detail').filter((row) => row.employee_id === employee?.id)
}

it('sets a frequency once, even if the first response is lost', async () => {
  // The page takes the message from its address, in the fields of a `FrequencyAnswer`.
  const client = await openClient('/payout_frequency?confirmation_dialog=true&message=Welcome')
  await client.see('Welcome')
  await client.click('ok')
  await client.click('Set Frequency')
  await client.click('Select Neha Bansal')
  await client.click('Save Frequency')
  await client.see('Please Fill All Details')
  await client.click('ok')
  await client.choose('Frequency', 'Quarterly')
  // The periods are stored, but the page does not learn of it. The next attempt must therefore
  // find the four quarterly periods and end them, or the employee would be paid by both
  // frequencies.
  client.loseResponse('POST', 'tapi/frequency_detail_bulkrecord_insert')
  await client.click('Save Frequency')
  await client.see('This may not have been saved')
  await client.choose('Frequency', 'Half Yearly')
  await client.click('Save Frequency')
  await client.see('Saved Frequency Successfully')
  await client.click('ok')
  await client.see('Half Yearly 4')
  const stored = periodsOf(client, 'Neha').filter(({ active }) => active)
  expect(stored.map(({ sub_type, month }) => `${sub_type} ${month}`)).toEqual(['H1 sep', 'H2 mar'])
  const lost = periodsOf(client, 'Neha').filter(({ active }) => !active)
  expect(lost).toHaveLength(4)
  // The quarterly periods began on the same day as their replacement. The day before would be
  // earlier than their start, so `latestOf` ends them on their first day.
  expect(lost.every(({ effective_from, effective_to }) => effective_from === effective_to)).toBe(true)
})

it('warns if a change has ended the old dates without saving the new ones', async () => {
  const client = await openClient('/payout_frequency')
  await client.click('View Frequency of Meera Iyer')
  await client.see('Q2 15-10')
  await client.click('Select Meera Iyer')
  await client.click('Edit (1)')
  const dialog = await client.beside('Update Frequency')
  expect(await dialog.valueOf('Pay-out date of Q2')).toBe('15-10')
  // The old dates do end here, but without a response the page can only say that they may have.
  client.loseResponse('GET', 'tapi/frequency_detail/update')
  await client.click('Save Frequency')
  await client.see('The previous dates may have ended. Save again.')
  await client.see('Click "View Frequency" button to load Frequencies')
  // Now the ending succeeds and the storing fails, so the message is definite and no period is
  // active until the next save.
  client.fail('POST', 'tapi/frequency_detail_bulkrecord_insert')
  await client.click('Save Frequency')
  await client.see('The previous dates have ended. Save again.')
  expect(periodsOf(client, 'Meera').some(({ active }) => active)).toBe(false)

  await client.click('Save Frequency')
  await client.see('Updated Frequency Successfully')
  const stored = periodsOf(client, 'Meera')
  // Four ended and four new periods: the two interrupted attempts have added none.
  expect(stored).toHaveLength(8)
  expect(stored.filter(({ active }) => active)).toMatchObject(
    ['15-07', '15-10', '15-01', '15-04'].map((date) => ({ date, effective_from: day(-1) })),
  )
})

it('pays by the current incentive, even if it was replaced while the dialog was open', async () => {
  const client = await openClient('/payout_frequency')
  await client.click('Select Meera Iyer')
  await client.click('Edit (1)')
  await client.see('Update Frequency')
  const { employee_id, incentive_id } = periodsOf(client, 'Meera')[0]!
  const former = client.backend.row('incentive_detail', { id: incentive_id })
  const { id: _, ...terms } = former
  // A second session on the same backend replaces the incentive while the first still shows the
  // old one in its dialog.
  const administrator = await signIn('Administrator', 'acme', client.backend)
  const next = { ...terms, employee_id, entity: 1, effective_from: day(0) }
  await administrator('POST', '/tapi/incentive_detail_multiple_insert', { incentive_detail: [next] })
  await client.click('Save Frequency')
  await client.see('Updated Frequency Successfully')
  const inForce = client.backend.row('incentive_detail', { employee_id, active: true }).id
  const stored = periodsOf(client, 'Meera').filter(({ active }) => active)
  expect(inForce).not.toBe(incentive_id)
  // `withCurrentIncentives` finds that the id held by the dialog is no longer active and uses the
  // new one for the four quarters.
  expect(stored.map((row) => row.incentive_id)).toEqual([inForce, inForce, inForce, inForce])
})

it('shows the frequency that a goal already has, and ends its dates when it is given new ones', async () => {
  const client = await openClient('/payout_frequency')
  const { id: emp_id } = client.backend.row('employee', { name: 'Imran' })
  const datesOf = (active: boolean) =>
    client.backend
      .rows('non__appraisal__pay__out')
      .filter((row) => row.emp_id === emp_id && row.active === active)
  // Read before anything is changed, to compare with the periods that have ended afterwards.
  const former = datesOf(true)
  await client.click('Goal Based')
  await client.see('View Frequency')
  await client.click('Set Frequency')
  const dialog = await client.beside('Employee & KPI List')
  await dialog.see('Imran Sheikh KPI-6 - Visits done Service Fixed Value Quarterly')
  await dialog.click('Select Imran')
  await client.choose('Frequency', 'Yearly')
  // Only the storing fails. On the second attempt there is nothing left to end, so the new period
  // is simply stored.
  client.fail('POST', 'tapi/non__appraisal__pay__out_multiple_insert')
  await client.click('Save Frequency')
  await client.see('The previous dates have ended, but the new ones were not saved.')
  await client.click('Save Frequency')
  await client.see('Saved Frequency Successfully')
  expect(datesOf(true)).toMatchObject([{ type: 'yearly', effective_from: utcToday() }])
  // The ended periods are exactly the former ones, so the failed attempt has left no rows.
  expect(datesOf(false)).toEqual(former.map((row) => expect.objectContaining({ id: row.id })))
})

it('changes the type of a goal-based frequency and keeps the earlier one as history', async () => {
  const client = await openClient('/payout_frequency')
  await client.click('Goal Based')
  await client.click('View Frequency of Imran')
  await client.see('Q3 15-01')
  await client.click('Select Imran')
  await client.click('Change Type')
  await client.click('Yearly')
  await client.click('Change')
  const dialog = await client.beside('Update Frequency')
  // A new type has other periods, so the quarterly dates are not carried over.
  expect(await dialog.valueOf('Pay-out date of Y1')).toBe('')
  await client.click('Save Frequency')
  await client.see('Saved Frequency Successfully')
  // An empty date does not prevent saving. The warning appears for goals because `goalPay` sets
  // `needsDates`.
  await client.see('The pay-out report leaves out periods without a date: Y1.')
  await client.click('ok')
  await client.see('Yearly 1')
  await client.see('Y1')
  await client.click('History')
  const ended = await client.beside('Imran')
  // The earlier frequency ends yesterday and the new one starts today, so no day is without a
  // frequency or has two.
  await ended.see(`Quarterly ${shownDate(day(-300))} ${shownDate(day(-1))}`)
  expect(client.sent('POST', 'tapi/non__appraisal__pay__out_multiple_insert')[0]).toMatchObject({
    body: {
      non__appraisal__pay__out: [{ type: 'yearly', sub_type: 'Y1', effective_from: day(0), date: '' }],
    },
  })
})
