/*
 * Follows one ticket through assigning, reassigning, closing and rejecting, and checks the alert
 * rows stored along the way. Preparations go straight to the backend, while the steps under test
 * go through the page. Alert rows are polled, since closing a ticket shows its message without
 * waiting for the alerts to end.
 */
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
  // Without a due date, no alerts would be created. Its date part becomes the end_date checked
  // below.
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

  // Assignees who keep the ticket after a reassignment still have each alert once.
  const active = () => alerts().filter((alert) => alert.active)
  const count = active().length
  // Adds an alert for user 7, who is then made an assignee and dropped again by the reassignment.
  const lost = backend.insert('esclationtrigger', { ...alerts()[0]!, id: undefined, user_id: 7 })
  await admin('PUT', '/tapi/tickets/4', { ticket: { assigned_to: [imran!.id, 7] } })
  await head.goTo('/ticket')
  await head.goTo('/ticket/view/4')
  await head.click('Reassign')
  await head.click('Yes')
  await head.choose('Department', 'Select All')
  await head.choose('User', 'Imran Sheikh')
  await head.click('Submit')
  // Old alerts are ended, not deleted: there are count rows from the first assignment, 1 for user
  // 7 and count new ones. With a count of 1, that makes 3 rows, of which 1 is active.
  await expect.poll(() => alerts().length).toBe(2 * count + 1)
  await expect.poll(() => active().length).toBe(count)
  expect(backend.row('esclationtrigger', { id: lost.id }).active).toBe(false)

  const worker = await openClient('/ticket/view/4', { as: 'technician', backend })
  await worker.click('Closed')
  await worker.click('Submit')
  await worker.see('Ticket Closed Successfully')
  // The ticket has one assignee, so closing this part finishes the ticket and ends its alerts.
  await expect.poll(active).toEqual([])

  // The raiser rejects the result, so the repeated work has alerts, too.
  await admin('PUT', '/tapi/tickets/4', { ticket: { raised_by: asha!.id } })
  const raiser = await openClient('/ticket/view/4', { backend })
  await raiser.click('Reject')
  // Looked up beside the heading, because this button has the same name as the one clicked before.
  await (await raiser.beside('Reject the result')).click('Reject')
  await raiser.see('continues as TKT-1004-A')
  // The copy is a ticket of its own, so its alerts carry its id and do not mix with the ended ones
  // of ticket 4.
  const copy = () => backend.row('tickets', { tkt_id: 'TKT-1004-A' })
  await expect
    .poll(() => backend.rows('esclationtrigger').filter(({ ticket_id }) => ticket_id === copy().id).length)
    .toBe(count)
})
