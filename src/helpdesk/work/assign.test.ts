/*
 * Plays through the assignment of a ticket as users see it: interrupted and repeated, left open
 * for later, overtaken by a colleague, or short of departments or people to choose. The tests act
 * on the page and then compare the rows in the backend, because a success message alone would not
 * reveal duplicate parts or lost recipients. Where a test needs a special service or ticket, it
 * sets this up through an administrator's session before the page loads it.
 */
import { expect, test } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'

// Covers the hardest interruption: the parts are saved, the ticket is not, and the page that knew
// about it is gone. The second run has only the backend to go by.
test('completes an interrupted assignment without duplicates, even after the page was opened again', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  const [asha, vikram, imran] = ['asha', 'vikram', 'imran'].map(
    (name) => backend.row('users', { email: `${name}@acme.co` }).id,
  )
  const departments = backend.rows('department').map(({ id }) => id)
  // Makes both later assignees available in whichever department is chosen, and Asha the person in
  // charge, so that the three roles can be told apart in the recipients below.
  await admin('PUT', '/tapi/service/1', {
    service: { department_ids: departments, person_incharge: [asha], secondary_users: [vikram, imran] },
  })
  await admin('PUT', '/tapi/tickets/4', {
    ticket: { service_id: 1, person_incharge: [asha], raised_by: 3, is_auto: false },
  })
  // An empty `raised_to` marks a message from before the assignment, the kind that has to be
  // passed on.
  const question = { ticket_no: 'TKT-1004', description: 'Which lamp?', raised_by: 3, raised_to: [] }
  const message = backend.insert('ticket_discussion', question)
  // Counts active parts, since replaced ones are switched off and not deleted.
  const parts = () =>
    backend.rows('ticket_allocation').filter(({ ticket_no, active }) => ticket_no === 'TKT-1004' && active)

  const client = await openClient('/ticket/view/4', { backend })
  async function assign() {
    await client.click('Assign')
    await client.choose('Department', 'Select All')
    await client.choose('User', 'Vikram Nair', 'Imran Sheikh')
    await client.click('All')
    await client.click('Submit')
  }
  // Writing the ticket is the last step, so everything before it has been saved when this fails.
  client.fail('PUT', 'tapi/tickets/4')
  await assign()
  await client.see('The assignees have their parts, but the ticket does not show it yet.')
  expect(parts()).toHaveLength(2)

  // Not awaited yet: the page asks before leaving, and the navigation finishes once "Leave" has
  // been clicked.
  const left = client.goTo('/show_list')
  await client.click('Leave')
  await left
  await client.goTo('/ticket/view/4')
  await assign()
  await client.see('Ticket Assigned Successfully')
  // The second run added two new parts and switched off the two from the first, so two remain, not
  // four.
  expect(parts().map(({ assigned_to }) => assigned_to)).toEqual([vikram, imran])
  // The person in charge keeps the messages from before the assignment.
  expect(backend.row('ticket_discussion', { id: message.id }).raised_to).toEqual([3, asha, vikram, imran])
  expect(backend.rows('tickets').find(({ id }) => id === 4)).toMatchObject({ ticket_status: 'Assigned' })
})

/** Leaves a ticket unassigned, and then chooses Imran for it. */
async function assignLater() {
  const client = await openClient('/ticket/view/4', { as: 'manager' })
  await client.click('Assign')
  // Nobody has been chosen, so this brings up the question. Until it is answered, no request may
  // change the ticket.
  await client.click('Submit')
  await client.see('Do you want to leave the ticket unassigned?')
  expect(client.sent('PUT', 'tapi/tickets/4')).toEqual([])
  await client.click('Yes')
  await client.see('Ticket Assigned Successfully')
  const ticket = () => client.backend.row('tickets', { id: 4 })
  // "Assigned" with an empty list is a valid state: the ticket counts as assigned, but no one has
  // it.
  expect(ticket()).toMatchObject({ ticket_status: 'Assigned', assigned_to: [] })

  await client.click('Reassign')
  await client.click('Yes')
  await client.choose('Department', 'Select All')
  await client.choose('User', 'Imran Sheikh')
  return { client, ticket }
}

test('asks before it leaves a ticket unassigned, and assigns it later', async () => {
  const { client, ticket } = await assignLater()
  await client.click('Submit')
  // The first of the two requests left the ticket unassigned, the second gives it to Imran, user
  // 4.
  await until(() => client.sent('PUT', 'tapi/tickets/4').length === 2, 'the assignment')
  expect(ticket()).toMatchObject({ ticket_status: 'Assigned', assigned_to: [4] })
})

test('does not assign a ticket left unassigned if a colleague has done so in the meantime', async () => {
  const { client, ticket } = await assignLater()
  // Plays the colleague. The request bypasses the page, which still believes that the ticket has
  // no assignee.
  await $tenant.put('tickets/4', { ticket: { ticket_status: 'Assigned', assigned_to: [7] } })
  await client.click('Submit')
  await client.see('This ticket has been assigned in the meantime.')
  // User 7 stays. Without the check at the start of the assignment, Imran would have replaced them
  // unnoticed.
  expect(ticket()).toMatchObject({ assigned_to: [7] })
})

test('says why a ticket cannot be assigned if its service has no active department', async () => {
  const backend = createBackend()
  const client = await openClient('/ticket/view/4', { backend, as: 'manager' })
  await client.click('Assign')
  await client.choose('Department', 'Select All')
  // Proves that the message depends on the departments: while some are active, it must not appear.
  expect(client.reads('no active department')).toBe(false)

  const admin = await signIn('Administrator', 'acme', backend)
  for (const id of backend.row('service', { name: 'Broken light' }).department_ids as number[])
    await admin('PUT', `/tapi/department/${id}/inactivate`, {})
  // The detour over another ticket makes the page open ticket 4 afresh, now without active
  // departments.
  await client.goTo('/ticket/view/3')
  await client.goTo('/ticket/view/4')
  await client.click('Assign')
  await client.see('This service has no active department')
})

test('names the departments of a meeting action, which are more than those of its service', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  const departments = backend.rows('department').filter(({ active }) => active)
  const assigned_dept = departments.map(({ id }) => id)
  // Gives the ticket all active departments, more than its service has. The page has to name those
  // of the ticket.
  await admin('PUT', '/tapi/tickets/12', { ticket: { assigned_dept } })

  const client = await openClient('/ticket/view/12', { backend, as: 'manager' })
  // The first department is named and the others are counted: four departments would read as one
  // name and "(+3 others)".
  await client.see(`${String(departments[0]!.name)} (+${departments.length - 1} others)`)
  await client.click('Reassign')
  await client.click('Yes')
  // The only department offered is already chosen. The first click unticks it, the second one ticks it again.
  await client.choose('Department', 'Select All', 'Select All')
  await client.see('Production')
  // The form offers the department of the service, not the longer list of the ticket, so nothing
  // is left to count.
  expect(client.reads('others)')).toBe(false)
})

test('says who is left if a ticket can only be assigned on its page', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  const { id: service } = backend.row('service', { name: 'New account' })
  await admin('PUT', `/tapi/service/${service}`, {
    service: { person_incharge: [2], department_ids: [1, 2, 5] },
  })
  // User 2 is both the raiser and the person in charge, which leaves the list with no one else to
  // offer.
  await admin('PUT', '/tapi/tickets/3', {
    ticket: { service_id: service, raised_by: 2, person_incharge: [2], assigned_to: [], ticket_status: '' },
  })
  const client = await openClient('/show_list', { as: 'manager', backend })
  await client.click('Items')
  await client.click('Ticket')
  await client.click('TKT-1003')
  await client.click('Assign')
  await client.choose('Department', 'Select All')
  await client.see('Only the person who raised this ticket is left.')
  // The same choice of departments leads further on the ticket's page, where a user can be picked.
  await client.click("Assign it on the ticket's page")
  await client.click('Assign')
  await client.choose('Department', 'Select All')
  await client.choose('User', 'Vikram Nair')
})

test('keeps the plan open while it contains a mistyped date, but accepts one outside the limits', async () => {
  const client = await openClient('/ticket/view/4', { as: 'manager' })
  await client.click('Assign')
  await client.choose('Department', 'Select All')
  await client.choose('User', 'Imran Sheikh')
  await client.click('All')
  await client.click('Add Sequence')
  // January has no 32nd day, so this is no date at all and has to keep the plan open.
  await client.fill('Expected Closure date', '32-01-2027')
  await client.click('save')
  await client.see('Please enter valid date')
  // A real date, though long past. The plan closes, as "Show Sequence" confirms.
  await client.fill('Expected Closure date', '31-01-2020')
  await client.click('save')
  await client.see('Show Sequence')
})
