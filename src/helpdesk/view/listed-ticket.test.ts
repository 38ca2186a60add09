/*
 * Drives the ticket screens with test clients against a back end that returns no single tickets,
 * and checks which facts of a ticket are still shown, saved or offered. The tests mostly set up a
 * ticket with `change`, act as a signed-in person, and then compare the text of the screen or the
 * stored row. One test needs no screen: it calls the functions that note tickets directly and
 * follows what they keep. Steps within a test build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { knownTicket, noteNewTicket, noteTicket, noteWrite } from '../tickets/known-tickets'

/**
 * The edit test compares the stored files with this same object, so it has to come through a save
 * unaltered.
 */
const FILE = { file_name: 'lamp.txt', content_binary: 'data:text/plain;base64,QQ==' }

/**
 * Opens a back end that returns no single tickets, and a function that changes tickets for an administrator.
 */
async function realService() {
  const backend = createBackend({ withProposals: false })
  const admin = await signIn('Administrator', 'acme', backend)
  // This request bypasses the client under test, which learns of the change only from what it
  // reads later. That is how the tests imitate other people at work.
  const change = (id: number, ticket: object) => admin('PUT', `/tapi/tickets/${id}`, { ticket })
  return { backend, change }
}

test('keeps showing what was known of a ticket after it was assigned, and after others have changed it', async () => {
  const { backend, change } = await realService()
  await change(4, { file_details: [FILE], subdepartment_id: null })
  const client = await openClient('/ticket/view/4', { as: 'manager', backend })
  await client.see('lamp.txt')
  await client.click('Assign')
  await client.choose('Department', 'Select All')
  await client.choose('User', 'Imran Sheikh')
  await client.click('Submit')
  await client.see('Assigned To Imran Sheikh')
  // One expression serves both checks, before and after the change by others, so the same
  // department, SLA and file must appear in the same order both times.
  const facts = /Department PRODUCTION .*Sla 48 hours .*lamp\.txt/
  expect(client.text()).toMatch(facts)
  expect(client.text(), 'the chosen departments').toContain('(+1 others)')

  await change(4, { ticket_status: 'In progress' })
  // Leaving the ticket and coming back makes the client show it anew. The status must then be the
  // one set by others, while the facts that were known before remain.
  await client.goTo('/ticket')
  await client.goTo('/ticket/view/4')
  await client.see('Status IN PROGRESS')
  expect(client.text()).toMatch(facts)
})

test('leaves out the departments of an assignment if they are not known, until it is changed', async () => {
  const { backend } = await realService()
  const client = await openClient('/ticket/view/1', { as: 'manager', backend })
  await client.see('Ticket should be closed by any assignee or all')
  // Reads the labels afresh on each call and only within the actions, because the word Department
  // can also appear among the facts of the ticket.
  const labels = () => [...document.querySelectorAll('#actions label')].map(({ textContent }) => textContent)
  expect(labels()).toContain('User')
  expect(labels()).not.toContain('Department')
  await client.click('Reassign')
  await client.click('Yes')
  // Choosing a department is itself the check: the field that was missing above must be there once
  // the reassignment is confirmed.
  await client.choose('Department', 'Select All')
  await client.choose('User', 'Sunita Yadav')
})

test('shows raisers the files of their new ticket', async () => {
  const { backend } = await realService()
  const client = await openClient('/ticket/add', { as: 'user', backend })
  await client.choose('Service Category', 'Rooms')
  await client.choose('Service', 'Broken light')
  await client.fill('Description', 'The lamp over the stairs is dark')
  await client.attach('Attachments', new File(['A'], 'stairs.txt'))
  await client.click('Save')
  await client.at('/ticket')
  // The number is given on saving, so the test takes it from the newest stored row to find the
  // link in the list.
  await client.click(`View ${String(backend.rows('tickets').at(-1)!.tkt_id)}`)
  await client.see('Ticket History')
  expect(client.text()).toContain('stairs.txt')
})

test('forgets who has a ticket if others may have reassigned it since', () => {
  noteNewTicket({ id: 900, service_id: 3, assigned_to: [7], sla: '48:00:00' })
  noteTicket({ id: 900, service_id: 3, ticket_status: 'Assigned', assignedto_list: ['Imran Sheikh'] })
  // The list entry has the same service, so the SLA of the first note stays. It does not confirm
  // `assigned_to: [7]`, so that is dropped and the names from the list are kept instead.
  expect(knownTicket(900)).toEqual({
    id: 900,
    service_id: 3,
    ticket_status: 'Assigned',
    assignedto_list: ['Imran Sheikh'],
    sla: '48:00:00',
  })
  // A write reverses this: `assigned_to` becomes [8] and is known again, while `assignedto_list`
  // still names the former assignee and has to go.
  noteWrite({ assigned_to: [8] }, { id: 900, assigned_to: [8] })
  expect(knownTicket(900)).toMatchObject({ assigned_to: [8], sla: '48:00:00' })
  expect(knownTicket(900)).not.toHaveProperty('assignedto_list')
  // The SLA was noted for service 3. With service 4 nothing of the earlier notes may survive, so
  // the result equals the new entry exactly.
  noteTicket({ id: 900, service_id: 4 })
  expect(knownTicket(900), 'for another service').toEqual({ id: 900, service_id: 4 })
})

test('says what cannot be known of a ticket that is opened by its address, and finds the rest', async () => {
  const { backend, change } = await realService()
  // Users can choose another department than that of the category.
  const { id: department_id } = backend.row('department', { name: 'Management' })
  // Gives the ticket a department of its own, so the text expected below cannot be met by showing
  // the department of the service category.
  await change(7, { department_id, raised_by: backend.row('users', { email: 'meera@acme.co' }).id })
  const client = await openClient('/ticket/view/7', { as: 'user', backend })
  await client.see('Messages are not available here.')
  await client.see('The history is not available here.')
  expect(client.text()).toMatch(/Department MANAGEMENT .*Sla 48 hours/)
  expect(client.text()).toContain('Attachments cannot be shown here, if there are any.')
  expect(client.text()).toContain('This ticket is closed.')
  expect(client.reads('Rating Service')).toBe(false)

  const asked = () => client.sent('GET', 'tapi/ticket_discussion').length
  // The first load has already asked once. The count must still be 1 after this event, so messages
  // found to be unavailable are not requested again.
  document.dispatchEvent(new Event('visibilitychange'))
  expect(asked(), 'requests for messages').toBe(1)
})

test('shows why a ticket is on hold and what was done, because there is no history', async () => {
  const { backend, change } = await realService()
  const { id: raised_by } = backend.row('users', { email: 'meera@acme.co' })
  await change(1, { raised_by, ticket_status: 'Awaiting response', comments: 'New bulb' })
  const raiser = await openClient('/ticket/view/1', { as: 'user', backend })
  await raiser.see('Closing comments New bulb')
  await raiser.see('Confirm')

  // This change does not send `comments`, so the last check shows that earlier closing comments
  // are not presented as the reason for the hold.
  await change(1, { ticket_status: 'Hold', hold_comments: 'No ladder' })
  const worker = await openClient('/ticket/view/1', { as: 'technician', backend })
  await worker.see('Hold comments No ladder')
  expect(worker.reads('New bulb')).toBe(false)
})

test('leaves the files and people of a ticket as they are if they were changed elsewhere or are not known', async () => {
  const { backend, change } = await realService()
  const client = await openClient('/ticket/add', { backend })
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'Laptop repair')
  await client.fill('Description', 'A key is missing')
  await client.click('Save')
  await client.at('/ticket')
  const { id: raised } = backend.rows('tickets').at(-1)!
  // The first ticket was created by this client, which therefore knows its files and people.
  // Ticket 4 was not, so the form has to say that they stay as they are.
  for (const [id, isKnown] of [
    [raised, true],
    [4, false],
  ] as const) {
    // Comes after the client has noted its own ticket, so what it knows is out of date. Sending
    // those old values back on saving would overwrite these.
    await change(id, { file_details: [FILE], person_incharge: [4], service_dept: [1] })
    await client.goTo(`/ticket/edit/${id}`)
    await client.see('Edit ticket')
    // Waits for the form itself, since checking for the notice too early could miss it.
    await until(() => client.offers('Save'), 'the form')
    expect(client.reads('They stay as they are')).toBe(!isKnown)
    await client.fill('Description', 'Two keys')
    await client.click('Save')
    await client.at('/ticket')
    // Only the description may differ from what `change` stored.
    expect(backend.row('tickets', { id })).toMatchObject({
      description: 'Two keys',
      file_details: [FILE],
      person_incharge: [4],
      service_dept: [1],
    })
  }
})

test('lets only the person who has put a ticket on hold reopen it, although the list does not name them', async () => {
  const { backend, change } = await realService()
  const { id: raised_by } = backend.row('users', { email: 'meera@acme.co' })
  // Stores the holder as an id only, so the name in the message below has to be found by the
  // client.
  await change(1, { raised_by, ticket_status: 'Hold', hold_by: 2, assigned_to: [] })
  const client = await openClient('/ticket/view/1', { as: 'user', backend })
  await client.see('On hold. Only Vikram Nair can reopen this ticket.')
  expect(client.offers('Reopen')).toBe(false)
})
