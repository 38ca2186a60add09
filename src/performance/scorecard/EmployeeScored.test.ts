import { expect, it } from 'vitest'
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
  expect(client.reads('Visits done')).toBe(false)
})

it('shows an empty scorecard if the server answers 404 because there are no KPIs', async () => {
  const client = await openClient('/employee_scored', { as: 'technician' })
  await client.see('Visits done')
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
