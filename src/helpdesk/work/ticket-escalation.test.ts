import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'

test('keeps alerts to the manager of an assignee until the ticket is done', async () => {
  const backend = createBackend()
  const [asha, imran] = ['asha', 'imran'].map((name) => backend.row('users', { email: `${name}@acme.co` }))
  const admin = await signIn('Administrator', 'acme', backend)
  const department_ids = backend.rows('department').map(({ id }) => id)
  await admin('PUT', '/tapi/service/1', {
    service: { department_ids, person_incharge: [asha!.id], secondary_users: [imran!.id] },
  })
  await admin('PUT', '/tapi/tickets/4', {
    ticket: {
      service_id: 1,
      person_incharge: [asha!.id],
      raised_by: 3,
      is_auto: false,
      excepted_close_date: '2030-05-06 12:00:00',
    },
  })
  const alerts = () => backend.rows('esclationtrigger').filter(({ ticket_id }) => ticket_id === 4)

  const head = await openClient('/ticket/view/4', { backend })
  await head.click('Assign')
  await head.choose('Department', 'Select All')
  await head.choose('User', 'Imran Sheikh')
  await head.click('Submit')
  await head.see('Ticket Assigned Successfully')
  await expect.poll(() => alerts().length).toBeGreaterThan(0)
  expect(alerts()[0]).toMatchObject({
    user_id: imran!.id,
    reporting_id: imran!.reporting_to_id,
    end_date: '2030-05-06',
    active: true,
  })

  const worker = await openClient('/ticket/view/4', { as: 'technician', backend })
  await worker.click('Closed')
  await worker.click('Submit')
  await worker.see('Ticket Closed Successfully')
  expect(alerts().filter(({ active }) => active)).toEqual([])
})
