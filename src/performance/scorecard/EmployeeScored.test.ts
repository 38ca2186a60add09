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

it('shows a message if the user may not see the results of an employee', async () => {
  const backend = createBackend()
  const sanjay = backend.row('employee', { name: 'Sanjay' })
  const client = await openClient(`/profile?logged_emp_id_reportees=${sanjay.id}`, {
    as: 'technician',
    backend,
  })
  await client.see('You cannot view the results of this employee')
})
