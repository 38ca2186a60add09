/*
 * Drives the pages that add and edit tickets through a client, and then compares the rows that the
 * backend holds with what the user was told. Most tests prepare the backend, open a page, fill in
 * the form, save, and wait for a message or another page. That wait has to come before the rows
 * are read, since saving is asynchronous. Failures and changes by other people are set up before
 * the click that should meet them. Two tables test `leastLoaded` and `pickedMoment` directly,
 * without a page.
 */
import { expect, it, test } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { today } from '@/kit/values/dates'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { withChangedResponse, without } from '../../../test/changed-response'
import { withOtherForms } from '../../../test/other-forms'
import { until } from '../../../test/person'
import { leastLoaded } from './least-loaded'
import { pickedMoment } from './ticket-form'

// Each load is a pair of a person and a count. Person 12 has no row in the last two cases, which
// differ only in the flag: for a new ticket 12 is passed over and 9 gets it with a count of 1,
// while for an edited ticket 12 is preferred to 9, as if the count were 0. If there are no rows at
// all, everyone is chosen.
test.each([
  [
    'two people with equally few',
    [
      [7, 2],
      [9, 1],
      [12, 1],
    ],
    false,
    [9, 12],
  ],
  ['no one is listed', [], false, [7, 9, 12]],
  [
    'a new ticket, and one person is not listed',
    [
      [7, 2],
      [9, 1],
    ],
    false,
    [9],
  ],
  [
    'an edited ticket, and one person is not listed',
    [
      [7, 2],
      [9, 1],
    ],
    true,
    [12],
  ],
])('assigns a ticket to the people with the fewest: %s', (_, loads, edited, chosen) => {
  const rows = loads.map(([assigned_to, count]) => ({ assigned_to: assigned_to!, count: count! }))
  expect(leastLoaded([7, 9, 12], rows, edited)).toEqual(chosen)
})

it('raises one ticket despite a lost response, and assigns it automatically', async () => {
  const client = await openClient('/ticket/add', { backend: withOtherForms(createBackend()) })
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'Forgotten password')
  await client.fill('Description', 'Locked out')
  // Has to be set before the click. The request reaches the backend and creates the ticket, but
  // the page gets no answer, so it must find out by itself that the ticket exists.
  client.loseResponse('POST', 'tapi/tickets')
  await client.click('Save')
  await client.see('Ticket Saved Successfully')
  // Filters instead of taking one row, because a page that simply sent the request again would
  // leave two tickets with this description.
  const raised = client.backend.rows('tickets').filter(({ description }) => description === 'Locked out')
  expect(raised).toHaveLength(1)
  expect(raised[0]).toMatchObject({ ticket_status: 'Assigned', is_auto: true, sla: '48:00:00' })
  // Looks for today's date within the stored moment, so that the time of day does not matter.
  expect(raised[0]!.assigned_date).toMatch(today())
  const { assigned_to, id: ticket_id } = raised[0]!
  // `updateTicketHistory` does not wait for its request, so the success message can appear before
  // the history is sent.
  await until(() => client.sent('POST', 'tapi/ticket_history').length > 0, 'the history')
  expect(
    client.backend.row('ticket_history', { history_status: 'Ticket Assigned Automatically' }),
  ).toMatchObject({ ticket_id, assigned_to })
  // There must be one part for each assignee, in the same order. Comparing whole arrays also
  // detects a part that was added twice.
  const parts = client.backend.rows('ticket_allocation').filter((row) => row.ticket_no === raised[0]!.tkt_id)
  expect(parts.map(({ assigned_to }) => assigned_to)).toEqual(raised[0]!.assigned_to)
})

it('warns that no one gets a ticket if its raiser is the only person of the service', async () => {
  const backend = createBackend()
  const { id: asha } = backend.row('users', { email: 'asha@acme.co' })
  const { id } = backend.row('service', { name: 'Forgotten password' })
  const admin = await signIn('Administrator', 'acme', backend)
  // Leaves the raiser as the only candidate. `candidatesOf` leaves out the raiser, so the list of
  // people to choose from is empty.
  await admin('PUT', `/tapi/service/${id}`, { service: { person_incharge: [asha], secondary_users: [] } })
  const client = await openClient('/ticket/add', { backend })
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'Forgotten password')
  await client.fill('Description', 'Locked out')
  await client.click('Save')
  const ticket = () => backend.row('tickets', { description: 'Locked out' })
  await client.see('was not assigned, because')
  // The ticket is saved with the status "Assigned" although its list of assignees is empty, which
  // is why the user needs the warning.
  expect(ticket()).toMatchObject({ ticket_status: 'Assigned', assigned_to: [] })
})

/** Lets Sunita leave, who is in charge of "Laptop repair". Returns the ids of the others in charge. */
async function withLeaver(others: string[] = [], more = {}) {
  const backend = createBackend({ withProposals: false })
  const admin = await signIn('Administrator', 'acme', backend)
  const { id: service } = backend.row('service', { name: 'Laptop repair' })
  const user = (name: string) => backend.row('users', { email: `${name}@acme.co` }).id
  const staying = others.map(user)
  await admin('PUT', `/tapi/service/${service}`, {
    service: { person_incharge: [user('sunita'), ...staying], ...more },
  })
  await admin('PUT', `/tapi/users/${user('sunita')}/false/false/inactivate`, {})
  return { backend, staying }
}
/**
 * Fills in the form but does not save, because the button is called "Save" on one page and "Add"
 * on the other.
 */
const chooseLaptop = async (client: Awaited<ReturnType<typeof openClient>>) => {
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'Laptop repair')
  await client.fill('Description', 'A key is missing')
}

it.each([
  ['/ticket/add', 'Save'],
  ['/ticket/add_simple', 'Add'],
])('leaves people who have left out of those in charge of a new ticket on %s', async (page, save) => {
  const { backend, staying } = await withLeaver(['vikram'])
  const client = await openClient(page, { backend })
  await chooseLaptop(client)
  await client.click(save)
  // Both pages go to the list after saving. Only then is the last row sure to be the new ticket.
  await client.at('/ticket')
  expect(backend.rows('tickets').at(-1)).toMatchObject({ person_incharge: staying })
})

it('asks for someone in charge of a new ticket if everyone has left', async () => {
  const { backend } = await withLeaver()
  const client = await openClient('/ticket/add_simple', { backend })
  await chooseLaptop(client)
  await client.click('Add')
  await client.see('Everyone in charge of this service has left. Use "Raise a ticket"')

  // A second client works on the same backend, so the service still has only the person who has
  // left. The simple page refers to this page, where someone else can be chosen.
  const next = await openClient('/ticket/add', { backend })
  await chooseLaptop(next)
  await next.click('Save')
  await next.see('Everyone in charge of this service has left. Choose someone else')
  // The message must come before anything is sent. Otherwise there would already be a ticket
  // without anyone in charge.
  expect(next.writes).toEqual([])
  await next.choose('Persons in charge', 'Vikram Nair')
  await next.click('Save')
  await next.at('/ticket')
  const { id } = backend.row('users', { email: 'vikram@acme.co' })
  expect(backend.rows('tickets').at(-1)).toMatchObject({ person_incharge: [id] })
})

it('asks for no one in charge if the ticket is assigned automatically', async () => {
  // `assign_type` is what makes the difference from the test above: the same service, whose only
  // person in charge has left, now raises no objection, and the ticket is saved with an empty
  // `person_incharge`.
  const { backend } = await withLeaver([], { assign_type: true })
  const client = await openClient('/ticket/add', { backend })
  await chooseLaptop(client)
  await client.click('Save')
  await client.at('/ticket')
  expect(backend.rows('tickets').at(-1)).toMatchObject({ ticket_status: 'Assigned', person_incharge: [] })
})

// The hint about "Edit" is expected for the administrator but not for the technician. `as const`
// keeps the role names as literal types, so that they can be passed on as `as`.
test.each([
  ['/ticket/add', 'Save', 'admin', true],
  ['/ticket/add_simple', 'Add', 'technician', false],
] as const)('says that no one is in charge of a new ticket: %s', async (page, save, as, mayEdit) => {
  const backend = createBackend()
  const { id: service_category_id } = backend.row('service_category', { name: 'Computers' })
  // The service has neither persons in charge nor `assign_type`, so the ticket is saved without
  // anyone, and no automatic assignment follows.
  backend.insert('service', { name: 'New mouse', service_category_id, active: true, entity_id: 1 })
  const client = await openClient(page, { backend, as })
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'New mouse')
  await client.click(save)
  await client.see('Ticket Saved Successfully. No one is in charge of it yet.')
  expect(client.reads('Choose someone with "Edit".')).toBe(mayEdit)
})

it('does not mistake an older ticket for the new one after a failed request', async () => {
  const backend = createBackend()
  const asha = backend.row('users', { email: 'asha@acme.co' })
  const category = backend.row('service_category', { name: 'Computers' })
  const service = backend.insert('service', {
    name: 'New mouse',
    service_category_id: category.id,
    active: true,
    entity_id: 1,
  })
  // Agrees with the ticket entered below in service, raiser, day, description and closing date.
  // The service has no time limits, so the typed day 06-05-2030 gets the end of the day, which
  // gives exactly 2030-05-06 23:59:59.
  const older = backend.insert('tickets', {
    tkt_id: 'TKT-900',
    service_id: service.id,
    raised_by: asha.id,
    raised_date: today(),
    entity_id: 1,
    description: 'For the left hand',
    excepted_close_date: '2030-05-06 23:59:59',
  })
  const client = await openClient('/ticket/add', { backend })
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'New mouse')
  await client.fill('Description', 'For the left hand')
  await client.fill('Expected Close Date', '06-05-2030')
  // Unlike a lost response, this request creates nothing. The page cannot tell the two apart by
  // the error alone, and finds the older ticket when it looks for its own.
  client.fail('POST', 'tapi/tickets')
  await client.click('Save')
  await client.see('there is a record like this one')
  // The second click confirms that a new ticket is wanted in spite of the similar one.
  await client.click('Save')
  await client.see('Ticket Saved Successfully')
  const alike = backend.rows('tickets').filter(({ service_id }) => service_id === service.id)
  expect([alike.length, alike[0]!.id]).toEqual([2, older.id])
  // If the page had taken the older ticket for its own, it could have gone on to write to it.
  expect(client.sent('PUT', `tapi/tickets/${older.id}`)).toEqual([])
})

it('removes the previous assignees when the service changes, and continues after a failure', async () => {
  const client = await openClient('/ticket/edit/3')
  await client.choose('Service', 'Laptop repair')
  await client.fill('Description', 'Now a laptop')
  const [first] = client.backend.rows('ticket_allocation').filter(({ ticket_id }) => ticket_id === 3)
  // Lets the change of the ticket succeed and the removal of the first assignee's part fail, so
  // that the work stops halfway.
  client.fail('PUT', `tapi/ticket_allocation/${first!.id}`)
  await client.click('Save')
  await client.see('its previous assignees still have it')
  await client.click('Save')
  await client.see('Ticket saved')
  // Removed parts stay in the table with `active` unset, so only the active ones are counted.
  const left = client.backend.rows('ticket_allocation').filter((row) => row.ticket_id === 3 && row.active)
  expect(left).toEqual([])
  // Counts both clicks. The second one continues with the parts and does not save the ticket
  // again.
  expect(client.sent('PUT', 'tapi/tickets/3')).toHaveLength(1)
  expect(client.backend.rows('ticket_history').at(-1)).toMatchObject({ history_status: 'Ticket Edited' })
})

it('assigns an edited ticket to new people, and adds only the missing part on a retry', async () => {
  const client = await openClient('/ticket/edit/4')
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'Forgotten password')
  // Refuses a part after the ticket itself has been saved. The next click has to complete the
  // assignment without repeating the parts that already exist.
  client.fail('POST', 'tapi/ticket_allocation', 422)
  await client.click('Save')
  await client.see('The ticket is saved, but not assigned.')
  await client.click('Save')
  await client.see('Ticket saved')
  expect(client.sent('PUT', 'tapi/tickets/4')).toHaveLength(2)
  const ticket = client.backend.row('tickets', { id: 4 })
  // The parts must match the assignees one to one, so both a part that is still missing and one
  // added twice by the retry would fail here.
  const parts = client.backend.rows('ticket_allocation').filter((row) => row.ticket_no === ticket.tkt_id)
  expect(parts.map(({ assigned_to }) => assigned_to)).toEqual(ticket.assigned_to)
})

it('edits a ticket with an inactive service and category, and keeps the fields that came from them', async () => {
  // Opens the list first, so that `$tenant` has a session for the requests below and the edit page
  // loads only after all of them are done.
  const client = await openClient('/ticket')
  const kept = { department_id: 5, sla: '11:00:00', is_auto: true, assigned_to: [] }
  await $tenant.put('tickets/4', { ticket: kept })
  const { service_id, service_category_id } = client.backend.row('tickets', { id: 4 })
  // If the page treated the service as newly chosen, this setting would assign the ticket
  // automatically. The expected status of null and the empty `assigned_to` show that it does not.
  await $tenant.put(`service/${service_id}`, { service: { assign_type: true } })
  await $tenant.put(`service/${service_id}/inactivate`)
  await $tenant.put(`service_category/${service_category_id}/inactivate`)
  await client.goTo('/ticket/edit/4')
  await client.fill('Description', 'The lamp in the hall')
  await client.click('Save')
  await client.see('Ticket saved')
  const saved = client.backend.row('tickets', { id: 4 })
  expect(saved).toMatchObject({ ...kept, description: 'The lamp in the hall', ticket_status: null })
})

it('names the service of an edited ticket, even if its category has changed', async () => {
  const backend = createBackend()
  const { id } = backend.row('service', { name: 'Broken light' })
  const { id: service_category_id } = backend.row('service_category', { name: 'Computers' })
  const admin = await signIn('Administrator', 'acme', backend)
  // Moves the service to another category while the ticket keeps its old one. The two no longer
  // belong together, so the name cannot be found among the services of the ticket's category.
  await admin('PUT', `/tapi/service/${id}`, { service: { service_category_id } })
  const client = await openClient('/ticket/edit/4', { backend })
  await client.see('Broken light')
})

it('loads the department of a newly chosen category if no list contains it', async () => {
  // Takes `department` out of the answers to the list of active categories. The page then has to
  // load the department separately, or the ticket would be saved with the wrong one.
  const backend = withChangedResponse(createBackend(), 'service_category?active', without(['department']))
  const client = await openClient('/ticket/edit/4', { backend })
  await client.choose('Service Category', 'People')
  await client.choose('Service', 'Leave letter')
  await client.click('Save')
  await client.see('Ticket saved')
  const { department_id } = client.backend.row('service_category', { name: 'People' })
  expect(client.backend.row('tickets', { id: 4 }).department_id).toBe(department_id)
})

it('merges the changes of two people, and warns if both have changed the same field', async () => {
  const client = await openClient('/ticket/edit/4')
  const saved = () => client.backend.row('tickets', { id: 4 })
  await client.fill('Description', 'The lamp in the hall')
  const excepted_close_date = '2030-05-06 12:00:00'
  // Comes after the page has loaded the ticket, so the form holds an older copy. The description
  // now differs on both sides, while the closing date has been changed only here.
  await $tenant.put('tickets/4', { ticket: { excepted_close_date, description: 'A lamp' } })
  await client.click('Save')
  await client.see('Someone else has changed the description in the meantime.')
  // The first click must only warn. The other person's text stays until the user saves again.
  expect(saved().description).toBe('A lamp')
  await client.click('Save')
  await client.see('Ticket saved')
  // The second click overwrites the description, but the closing date of the other person
  // survives, because the user has not touched that field.
  expect(saved()).toMatchObject({ description: 'The lamp in the hall', excepted_close_date })
})

it.each([
  ['closed', 'Closed'],
  ['assigned', 'Assigned'],
])('does not overwrite a ticket that has been %s in the meantime', async (done, ticket_status) => {
  const client = await openClient('/ticket/edit/4')
  await client.fill('Description', 'The lamp in the hall')
  await $tenant.put('tickets/4', { ticket: { ticket_status } })
  await client.click('Save')
  await client.see(`This ticket has been ${done} in the meantime.`)
  // The one request counted here is the test's own change above, so the page itself has sent none.
  expect(client.sent('PUT', 'tapi/tickets/4')).toHaveLength(1)
})

// The previous time is kept only if it is still ahead: on 2 March 15:30 stays, but 09:00 has
// passed at noon and becomes 23:59:59. On 3 March 09:00 is fine again. Without a day there is no
// moment.
test.each([
  ['2026-03-02', null, '2026-03-02 23:59:59'],
  ['2026-03-02', '2026-03-05 15:30:00', '2026-03-02 15:30:00'],
  ['2026-03-02', '2026-03-05 09:00:00', '2026-03-02 23:59:59'],
  ['2026-03-03', '2026-03-05 09:00:00', '2026-03-03 09:00:00'],
  [null, '2026-03-05 09:00:00', null],
])('at noon on 2 March, the day %s picked instead of %s means %s', (day, before, moment) => {
  expect(pickedMoment(day, before, '2026-03-02 12:00:00')).toBe(moment)
})

it('keeps a typed date and its time when the service is edited, but takes over its new time limits and people', async () => {
  const client = await openClient('/ticket/add')
  await client.choose('Service Category', 'Computers')
  await client.choose('Service', 'Laptop repair')
  // Stops halfway through the date, as when typing. If this cleared the earlier moment, its time
  // would be lost and the completed date would get 23:59:59, which the last check rules out.
  await client.fill('Expected Response Date', '06-05-')
  await client.fill('Expected Response Date', '06-05-2030')
  await client.click('Edit the service')
  await client.see('Define SLA')
  // Looks for the button next to the dialog's title, so that it is the dialog that gets cancelled.
  // Cancelling must leave the typed date alone.
  await (await client.beside('Define SLA')).click('Cancel')
  await client.missAfterwards('Define SLA')
  expect(await client.valueOf('Expected Response Date')).toBe('06-05-2030')

  // Remembers the date before the limits change, to show below that a date nobody has typed
  // follows the new limit.
  const close = await client.valueOf('Expected Close Date')
  await client.click('Edit the service')
  await client.fill('SLA for Response', '5')
  await client.fill('SLA for Resolution', '30')
  await client.choose('Person Incharge', 'Vikram Nair')
  await client.click('Update')
  await client.missAfterwards('Define SLA')
  // The dialog can disappear before the new date is in the form, so this check is repeated until
  // it holds.
  await expect.poll(() => client.valueOf('Expected Close Date')).not.toBe(close)
  expect(await client.valueOf('Expected Response Date')).toBe('06-05-2030')
  await client.click('Save')
  await client.see('Ticket Saved Successfully')
  // The person added in the dialog joins the one who was already in charge, and the open form
  // takes over both.
  expect(client.backend.rows('tickets').at(-1)).toMatchObject({
    person_incharge: [3, 2],
    excepted_response_date: expect.not.stringContaining('23:59:59'),
  })
})

it('keeps the department of a ticket while its category stays the same', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  // Gives the ticket a department directly, before the page loads it. Only the description is
  // edited afterwards, so the department must not be derived from the category again, as it is
  // when another category is chosen.
  await admin('PUT', '/tapi/tickets/4', { ticket: { department_id: 6 } })
  const client = await openClient('/ticket/edit/4', { backend })
  await client.fill('Description', 'The lamp in the hall')
  await client.click('Save')
  await client.see('Ticket saved')
  expect(backend.row('tickets', { id: 4 })).toMatchObject({
    department_id: 6,
    description: 'The lamp in the hall',
  })
})
