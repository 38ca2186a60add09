/*
 * Runs the ticket screens in a test client against a test backend, and checks the stored rows as
 * well as what the user sees. Several clients can share one backend, which is how a ticket passes
 * from the person who raises it to the one who works on it and back. The tests cover the copy of a
 * rejected ticket, the whole life of a ticket, the short form, and the rescue of unsaved text.
 */
import { expect, test, vi } from 'vitest'
import { today } from '@/kit/values/dates'
import { createBackend } from '../../backend/backend'
import { signIn } from '../../backend/testing'
import { openClient } from '../../test/client'

test('copies the department, the SLA and the assigner of a rejected ticket that was opened by a link', async () => {
  const backend = createBackend({ withProposals: false })
  const admin = await signIn('Administrator', 'acme', backend)
  await admin('PUT', '/tapi/tickets/1', { ticket: { ticket_status: 'Awaiting response' } })
  // Read before the rejection, as the values that the copy has to take over.
  const { department_id, sla, assigned_by } = backend.row('tickets', { id: 1 })
  const client = await openClient('/ticket/view/1', { as: 'user', backend })
  await client.click('Reject')
  await (await client.beside('Reject the result')).click('Reject')
  await client.see('continues as TKT-1001-A')
  const copy = backend.row('tickets', { tkt_id: 'TKT-1001-A' })
  expect(copy).toMatchObject({ department_id, sla, assigned_by })
  // Matches the day as part of the text, so a time after it does not matter.
  expect(copy.assigned_date).toMatch(today())
  // Without this check, the comparison above would also pass if the fields were empty in both
  // tickets.
  expect([department_id, sla, assigned_by].every(Boolean)).toBe(true)
})

test('raises, edits, assigns, closes and accepts a ticket without the optional calls of the server', async () => {
  const backend = createBackend({ withProposals: false })
  const admin = await signIn('Administrator', 'acme', backend)
  const vikram = backend.row('users', { email: 'vikram@acme.co' }).id
  const { id: service } = backend.row('service', { name: 'Laptop repair' })
  const departments = backend.rows('department').map(({ id }) => id)
  // The service gets these departments and this person before the ticket is raised, because the
  // ticket is expected to take both from it.
  await admin('PUT', `/tapi/service/${service}`, {
    service: { department_ids: departments, person_incharge: [vikram] },
  })
  // A function, because each check needs the latest state of the last row.
  const ticket = () => backend.rows('tickets').at(-1)!

  const raiser = await openClient('/ticket/add', { backend })
  await raiser.choose('Service Category', 'Computers')
  await raiser.choose('Service', 'Laptop repair')
  await raiser.fill('Description', 'A key is missing')
  await raiser.attach('Attachments', new File(['A'], 'keys.txt'))
  await raiser.click('Save')
  await raiser.at('/ticket')
  const { id, tkt_id } = ticket()

  await raiser.click(`Edit ${tkt_id}`)
  await raiser.see('keys.txt')
  // Only the description changes here. The check below also proves that the attachment survives an
  // edit that does not touch it.
  await raiser.fill('Description', 'Two keys are missing')
  await raiser.click('Save')
  await raiser.at('/ticket')
  expect(ticket()).toMatchObject({
    description: 'Two keys are missing',
    file_details: [{ file_name: 'keys.txt' }],
    service_dept: departments,
    person_incharge: [vikram],
  })

  const worker = await openClient('/ticket', { as: 'manager', backend })
  await worker.click(`View ${tkt_id}`)
  await worker.click('Assign')
  await worker.choose('Department', 'Select All')
  await worker.choose('User', 'Vikram Nair')
  await worker.click('Submit')
  await worker.see('Ticket Assigned Successfully')
  await worker.click('Closed')
  await worker.fill('Comments', 'Two new keys')
  await worker.click('Submit')
  await worker.see('Ticket Closed Successfully')
  // Closing by the worker is not the end: the ticket waits for an answer, and becomes "Closed"
  // only after the confirmation below.
  expect(ticket()).toMatchObject({ ticket_status: 'Awaiting response', closed_by: vikram })

  const judge = await openClient(`/ticket/view/${id}`, { backend })
  await judge.click('Confirm')
  await judge.see('Ticket Closed Successfully')
  expect(ticket()).toMatchObject({ ticket_status: 'Closed', cust_status: 'Confirm' })
})

test('gives a ticket from the short form the department of its category', async () => {
  const client = await openClient('/ticket/add_simple')
  const { id, department_id } = client.backend.row('service_category', { name: 'Computers' })
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'Laptop repair')
  await client.fill('Description', 'A key is missing')
  await client.click('Add')
  await client.at('/ticket')
  // Makes sure that the category has a department, since two empty values would also match below.
  expect(department_id).toBeTruthy()
  expect(client.backend.rows('tickets').at(-1)).toMatchObject({ service_category_id: id, department_id })
})

test.each([
  ['the description of a new ticket', '/ticket/add', 'Description'],
  ['the description in the short form', '/ticket/add_simple', 'Description'],
  ['the comment at closing', '/ticket/view/10', 'Comments'],
])('restores %s after a reload in the background', async (_, path, label) => {
  const client = await openClient(path, { as: 'manager' })
  // The comment can be filled in only after this click.
  if (label === 'Comments') await client.click('Closed')
  await client.fill(label, 'Water drips on the switch')
  // The page has to look hidden before the event is sent, so that a listener that reads the state
  // finds the page in the background.
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  // A copy of the storage at this moment. It is put back after the second client has opened on
  // another page and before that client goes to the form, as after a reload.
  const rescued = { ...sessionStorage }
  visibility.mockRestore()
  const next = await openClient('/profile', { as: 'manager' })
  Object.assign(sessionStorage, rescued)
  await next.goTo(path)
  await next.see('not saved yet')
  expect(await next.valueOf(label)).toBe('Water drips on the switch')
})
