/*
 * Opens the scorecard page and a profile as a technician, and checks what is shown after a
 * successful, failed, empty or refused request. Failures are set on the client after the first
 * load, so that only the request for the newly chosen year meets them.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

it('shows the KPIs of the year, or a message if they cannot be loaded', async () => {
  const client = await openClient('/employee_scored', { as: 'technician' })
  await client.see('Visits done')
  await client.click('Periods of Visits done')
  await client.see('Chart')

  client.fail('GET', 'tapi/get_YTD_targets_actuals')
  await client.choose(
    'Choose Year',
    `${new Date().getFullYear() - 3}-${String(new Date().getFullYear() - 2).slice(-2)}`,
  )
  await client.see('could not be loaded')
  // The rows of the year shown before must disappear, or they would pass for results of the chosen
  // year.
  expect(client.reads('Visits done')).toBe(false)
})

it('begins with the rated year, and otherwise says where last month is once its year has ended', async () => {
  // Only `Date` is faked, so real timers still run while the client waits. On this day the year
  // 2026-27 has just ended, but last month still belongs to it.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-04-05T12:00') })
  onTestFinished(() => void vi.useRealTimers())
  const client = await openClient('/employee_scored?year=2026-27', { as: 'technician' })
  await client.see('Visits done')
  const hint = 'For results up to March, choose 2026-27'
  expect(client.reads(hint)).toBe(false)
  await client.goTo('/home')
  await client.goTo('/employee_scored?year=1999-00')
  await client.see(hint)
  const years = client
    .sent('GET', 'tapi/get_YTD_targets_actuals')
    .map(({ query }) => query.get('active_year'))
  // The year 1999-00 is not among those offered, so the second visit falls back to the current
  // year, 2027-28.
  expect(years).toEqual(['2026-27', '2027-28'])
})

it('shows an empty scorecard if the server answers 404 because there are no KPIs', async () => {
  const client = await openClient('/employee_scored', { as: 'technician' })
  await client.see('Visits done')
  // A 404 counts as an answer without rows, unlike the general failure tested above.
  client.fail('GET', 'tapi/get_YTD_targets_actuals', 404)
  const year = new Date().getFullYear() - 3
  await client.choose('Choose Year', `${year}-${String(year + 1).slice(-2)}`)
  await client.see('No KPI is assigned for this year')
})

it('shows a message if the user may not see the results of an employee', async () => {
  const backend = createBackend()
  const sanjay = backend.row('employee', { name: 'Sanjay' })
  const client = await openClient(`/profile?logged_emp_id_reportees=${sanjay.id}`, {
    as: 'technician',
    backend,
  })
  await client.see('You cannot view the results of this employee')
})
