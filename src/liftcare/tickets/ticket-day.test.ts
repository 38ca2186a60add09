/*
 * Plays working days of technicians, supervisors and administrators through the real screens
 * against a sample backend. A test usually opens a page in some role, clicks and types as a person
 * would, and then checks what is shown, what was requested or which rows were stored. Trouble is
 * staged by failing or cutting off single requests, by changing answers, or by holding a request
 * back. The hooks set the clock to noon and put the device at the lift before a test, and undo
 * both afterwards. The client remembers some dates from one test to the next, so tests with future
 * dates use different ones.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayjs, shownDate, today } from '@/kit/values/dates'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { settle, until } from '../../../test/person'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { withoutEmptyLists } from '../../../test/other-forms'
import ViewTicketDetails from './ViewTicketDetails.vue'
import TicketPanel from './work/TicketPanel.vue'

/** Positions of the technician's device. The lifts in the sample data are at the first one. */
const LIFT = { latitude: 28.6139, longitude: 77.209 }
/**
 * 0.0061 degrees of latitude further north, which is about 0.68 km. That is well beyond the 0.1 km
 * within which `isWithinSite` counts a device as being there.
 */
const NEXT_STREET = { latitude: 28.62, longitude: 77.209 }
/**
 * Read at the moment a position is asked for, so a test moves the technician by assigning to it.
 */
let device = LIFT

/**
 * Replaces `Date` alone: timeouts and polling stay real, so the client can still wait for things.
 * The clock runs on from the given time of the current day, so times to the minute can be checked
 * shortly afterwards.
 */
const setClock = (hour: number, minute = 0) =>
  vi.useFakeTimers({ toFake: ['Date'], now: new Date().setHours(hour, minute, 0), shouldAdvanceTime: true })

beforeEach(() => {
  // Tests change this shared variable, so it must be put back before the next one.
  device = LIFT
  // At noon, the date here is the same as at the company.
  setClock(12)
  // Replaces the whole object, so the client finds just the members listed here. The first three
  // are taken over from the real one or fixed.
  vi.stubGlobal('navigator', {
    userAgent: navigator.userAgent,
    language: 'en',
    clipboard: navigator.clipboard,
    geolocation: {
      // Answers within the call itself. A test that needs a slow device replaces this method.
      getCurrentPosition: (tell: (place: { coords: typeof LIFT }) => void) => tell({ coords: device }),
    },
  })
  // Vitest runs a function returned from this hook after the test.
  return () => vi.unstubAllGlobals()
})

/**
 * Looks the row up at the time of the call, so tests call it again after an action to see the new
 * state.
 */
const ticketIn = (backend: ReturnType<typeof createBackend>, code: string) =>
  backend.row('ticket_detail', { ticket_code: code })

test('starts work at the lift, although reporting the wrong location had failed halfway', async () => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-204')
  const client = await openClient('/ticket_work', { backend, as: 'technician' })
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  device = NEXT_STREET
  await client.click('START')
  await client.see("Your current location doesn't match with lift location")
  // This is the second request of `mismatchSteps`. The first one goes through, so the technician's
  // row reports the mismatch while the ticket does not.
  client.fail('PUT', `tapi/emp_miss_match_tkt_dtl/${id}`)
  await client.click('submit')
  await client.see('but the ticket does not show it yet')
  // The technician has now reached the lift. The half-stored report must not keep the work from
  // starting.
  device = LIFT
  await client.click('START')
  await client.see('Travel Start Time')
  // The warning from the first attempt must be gone once the position matches.
  expect(client.reads("Your current location doesn't match with lift location")).toBe(false)
  await client.click('submit')
  await client.see('Started Work - T-204')
  expect(ticketIn(backend, 'T-204').status).toBe('In progress')
})

test('saves the address of the place where the check succeeded, however slowly it is found', async () => {
  const backend = createBackend()
  const { handle } = backend
  // Answers address lookups itself and passes everything else on to the sample backend.
  backend.handle = async (request) => {
    // Takes what follows latlng= up to the first comma, ampersand or percent sign, which is the
    // latitude: 28.6139 from 28.6139,77.209.
    const [, place] = /geocode.*latlng=([^&,%]+)/.exec(request.url) ?? []
    if (!place) return handle(request)
    // A real delay, as only the date is faked. It leaves the lookup unfinished when the form is
    // submitted.
    await new Promise((resolve) => setTimeout(resolve, 100))
    const results = [{ formatted_address: `Street at ${place}` }]
    return { status: 200, headers: {}, body: JSON.stringify({ results }) }
  }
  const { id } = ticketIn(backend, 'T-204')
  const client = await openClient('/ticket_work', { backend, as: 'technician' })
  await client.show('/one', TicketPanel, { ticketId: id, since: { date: today(), time: '11:00' } })
  device = NEXT_STREET
  await client.click('START')
  await client.see('You are not at the lift')
  device = LIFT
  // The second check succeeds at the lift, and the form is submitted without waiting for the
  // address. The start must wait for it and must not take the one of the next street.
  await client.click('Check again')
  await client.click('submit')
  await until(() => ticketIn(backend, 'T-204').status === 'In progress', 'the start of the work')
  // An address found for the failed check would read "Street at 28.62" instead.
  expect(backend.row('fms_ticket_detail_allocation', { ticket_id: id })).toMatchObject({
    location_in: `Street at ${LIFT.latitude}`,
  })
})

// The checklist and the end of the work are separate requests. If the second fails, a retry must
// skip the first and still take up the corrected comment.
test('shows the checklist only once, and saves the last comment when closing is retried', async () => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-205')
  const client = await openClient('/ticket_work', { backend, as: 'technician', width: 390 })
  await client.click('L-008')
  await client.click('RUNNING SUCCESSFULLY')
  await client.fill('Comment', 'Nearly done')
  await client.click('submit')
  await client.click('Read the meters')
  // The 4 is the id of the technician, as `ownAllocation` puts it after the ticket. The checklist
  // is already stored when this request fails.
  client.fail('PUT', `tapi/close_tkt_allocation/${id}/4`)
  await client.click('SUBMIT')
  await client.see('The end of your work was not saved')
  await client.fill('Comment', 'Done')
  // This leads straight to the end of the work, without passing through the checklist again.
  await client.click('submit')
  await client.see('Work ended - T-205')

  expect(ticketIn(backend, 'T-205').status).toBe('Awaiting response')
  const [own] = backend.rows('fms_ticket_detail_allocation').filter((row) => row.ticket_id === id)
  expect(own).toMatchObject({ status: 'Completed', close_description: 'Done' })
  const points = backend.rows('checkpoints').filter((row) => row.ticket_id === id)
  // Had the checklist been stored twice, there would be twice as many rows as pairs: three points
  // would give six rows but three different pairs.
  expect(new Set(points.map((row) => `${row.task_id} ${row.subtask_id}`)).size).toBe(points.length)
  expect(points.filter(({ checked }) => checked)).toHaveLength(1)
})

test('asks before an empty checklist is submitted, and before entries in it are discarded', async () => {
  const backend = createBackend()
  const client = await openClient('/ticket_work', { backend, as: 'technician', width: 390 })
  await client.click('L-008')
  await client.click('RUNNING SUCCESSFULLY')
  await client.click('submit')
  await client.click('SUBMIT')
  await client.see('Submit an empty checklist?')
  // Cancelling the question must lead back to the checklist, where the next click marks a point.
  await client.click('Cancel')
  await client.click('Read the meters')
  await client.click('CLOSE')
  await client.see('Leave without saving?')
  await client.click('Stay')
  // With a point marked, the checklist is no longer empty and goes out without the question.
  await client.click('SUBMIT')
  await until(() => ticketIn(backend, 'T-205').status === 'Awaiting response', 'the end of the work')
  // The mark survived the attempt to close the checklist.
  expect(backend.rows('checkpoints').filter(({ checked }) => checked)).toHaveLength(1)
})

test.each([
  ['the id of the new reason', true],
  ['nothing about the new reason', false],
])('pauses a ticket for a reason that was just added, if the server returns %s', async (_, withProposals) => {
  const backend = createBackend({ withProposals })
  const { id } = ticketIn(backend, 'T-205')
  const client = await openClient('/ticket_work', { backend, as: 'technician' })
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  await client.click('YET TO REPAIR')
  // Two reasons are added and the first is chosen later, so a form that simply took the newest one
  // would not pass.
  for (const reason of ['Rope is worn', 'Door is bent']) {
    await client.click('Add Pause Reason')
    await client.fill('Add Reason', reason)
    await client.click('SUBMIT')
    await client.missAfterwards('Pause Reason Add')
  }
  const lists = () => client.sent('GET', 'tapi/get_tkt_hold_reason/Pause-Yet_to_Repair')
  // Adding reasons must not load the list again: one request serves the whole dialog.
  expect(lists()).toHaveLength(1)
  await client.choose('Pause Reason', 'Rope is worn')
  await client.click('submit')
  await client.click('No')
  await client.see('Ticket Pause Successfully')
  // The allocation must hold the id of the reason, which the client has to find out by itself if
  // the server did not return it.
  const { id: hold_reason } = backend.row('reason', { reason: 'Rope is worn' })
  expect(backend.row('fms_ticket_detail_allocation', { ticket_id: id })).toMatchObject({ hold_reason })
})

test('keeps the first confirmation if it was changed after a lost response, and says so', async () => {
  const backend = createBackend()
  const { lift_id, entity_id } = ticketIn(backend, 'T-205')
  // A ticket on the same lift as T-205 that waits for the customer's confirmation.
  const ticket = { ticket_code: 'T-900', status: 'Awaiting response', lift_id, entity_id, active: true }
  const { id } = backend.insert('ticket_detail', ticket)
  const client = await openClient('/fms_tickets', { backend })
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  await client.fill('User Comment', 'Quick')
  // The connection breaks off after the request has arrived: the first comment is stored, but the
  // client gets no answer.
  client.cutOff('PUT', `tapi/tkt_cust_close/${id}`)
  await client.click('CONFIRM')
  await client.see('The ticket was not closed')
  client.reconnect()
  // The user changes the comment without knowing that the first one is stored.
  await client.fill('User Comment', 'Quick and clean')
  await client.click('CONFIRM')
  // The lookup finds the ticket closed. The user is told that the change is not in it before the
  // action may finish.
  await client.see('The ticket was closed as you first confirmed it')
  // Once the message has been shown, pressing again completes the action without writing the
  // second comment.
  await client.click('CONFIRM')
  await client.see('Ticket closed Successfully')
  expect(ticketIn(backend, 'T-900')).toMatchObject({ status: 'Closed', user_comment: 'Quick' })
})

test('lets an administrator reload roles that could not be loaded', async () => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-201')
  const client = await openClient('/region', { backend })
  // The roles decide which actions are offered, and the address carries the id of the user, which
  // is therefore looked up.
  client.fail('GET', `tapi/get_roles_logged_data/${backend.row('users', { email: 'asha@acme.co' }).id}`)
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  await client.see('Your roles could not be loaded')
  await client.click('Try again')
  // The click succeeds only if the action has appeared after the reload, without the ticket being
  // opened again.
  await client.click('ASSIGN')
})

// A row gives the role, the request that fails, the actions that must remain and those offered
// when everything is loaded. The start time matters to a technician's journey but not to an
// administrator, who keeps both actions without it.
test.each([
  ['technician', 'get_emp_start_time/:id/4', [], ['TRAVEL']],
  ['technician', 'get_tktallocate_data_order/:id', [], ['TRAVEL']],
  ['admin', 'get_tkt_allocation_data/:id/1', [], ['REASSIGN', 'CANCEL']],
  ['admin', 'get_emp_start_time/:id/1', ['REASSIGN', 'CANCEL'], ['REASSIGN', 'CANCEL']],
] as const)('as %s, a failure of %s only hides the actions that need it', async (as, part, left, all) => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-202')
  const client = await openClient('/region', { backend, as })
  client.fail('GET', `tapi/${part.replace(':id', String(id))}`)
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  await client.see('some actions may be missing')
  // The filter keeps the order of `all`, so `left` must list its actions in that order.
  expect(all.filter((action) => client.offers(action))).toEqual(left)
  await client.click('Try again')
  await client.missAfterwards('some actions may be missing')
  // A successful reload brings back what was hidden.
  expect(all.filter((action) => client.offers(action))).toEqual(all)
})

test('keeps the entries if the rest of a ticket cannot be loaded at the next attempt either', async () => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-201')
  const client = await openClient('/region', { backend })
  // Fails a part that assigning does not need, so the form can be filled in while the hint to try
  // again is shown.
  client.fail('GET', `tapi/get_emp_start_time/${id}/1`)
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  await client.click('ASSIGN')
  await client.choose('Technician', 'Imran Sheikh')
  // Now the ticket itself fails to load. The one already on the screen must stay, along with the
  // chosen technician.
  client.fail('GET', `tapi/get_tickets_view_tbl/${id}`)
  await client.click('Try again')
  // Waits until the second attempt is under way, so that the form is not submitted before it could
  // do harm.
  await until(() => client.sent('GET', `tapi/get_emp_start_time/${id}/1`).length === 2, 'the next attempt')
  await client.click('Submit')
  await client.see('Ticket Assigned Successfully')
})

test('shows supervisors without an administrator role where to assign an open ticket', async () => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-201')
  // Both roles look at the same ticket in the same backend, so the difference comes from the user
  // alone.
  const open = async (as: 'admin' | 'manager') => {
    const client = await openClient('/region', { backend, as })
    await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
    return client
  }
  const message = 'Not assigned yet. Supervisors assign it in "Ticket work", under "Pending".'
  await (await open('manager')).see(message)
  const admin = await open('admin')
  // The action shows that the roles have arrived. Checked earlier, the missing message would prove
  // nothing.
  await until(() => admin.offers('ASSIGN'), 'the administrator')
  expect(admin.reads(message)).toBe(false)
})

test('offers no tickets for a team member without a user account', async () => {
  const backend = createBackend()
  const { id: reporting_to, entity_id } = backend.row('employee', { email: 'vikram@acme.co' })
  // Gives the supervisor a team member without adding a row to `users`. Tickets are assigned to
  // user ids, so there is nothing to look them up by.
  backend.insert('employee', { name: 'Sunil', reporting_to, entity_id, active: true })
  const client = await openClient('/ticket_work', { backend, as: 'manager' })
  await client.click('Team')
  await client.see('Sunil')
  expect(client.offers('Tickets of Sunil')).toBe(false)
  // A colleague with an account shows that the accounts have been loaded, and that the button is
  // missing for the right person.
  expect(client.offers('Tickets of Imran')).toBe(true)
})

test('finds the tickets of team members by their names, unless several people have the same name', async () => {
  // Without proposals the client has to match employees with accounts by name. The rows below
  // provide a clear match, a shared name and a member for whom no account is added.
  const backend = createBackend({ withProposals: false })
  const { id: reporting_to } = backend.row('employee', { email: 'vikram@acme.co' })
  const { id: reporting_to_id, entity_id } = backend.row('users', { email: 'vikram@acme.co' })
  backend.insert('employee', { name: 'Arjun', reporting_to, entity_id, active: true })
  const account = { reporting_to_id, entity_id, entity: [entity_id], active: true }
  backend.insert('users', { ...account, name: 'Meera Das' })
  backend.insert('employee', { name: 'Kabir', reporting_to, entity_id, active: true })
  // The account name carries a staff code and a surname, while the employee has just a first name.
  // They must still be recognised as one person.
  backend.insert('users', { ...account, name: 'E077 - Kabir Jain' })
  const client = await openClient('/ticket_work', { backend, as: 'manager' })
  await client.click('Team')
  // The names of the team may be shown before the accounts are known, so the checks for missing
  // buttons have to wait for this one.
  await until(() => client.offers('Tickets of Imran'), 'the user accounts')
  expect(client.offers('Tickets of Kabir')).toBe(true)
  expect(client.offers('Tickets of Meera')).toBe(false)
  expect(client.offers('Tickets of Arjun')).toBe(false)
  await client.click('Tickets of Imran')
  await client.see('L-008')
})

/**
 * The address to which the first step of `assignSteps` posts the new rows.
 */
const ASSIGNMENT = 'tapi/mutliple_insert_tkt_dtl_allocate'

test('assigns a ticket only once, even after a lost connection or if a colleague is faster', async () => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-201')
  // Opens the ticket and fills in the form without submitting it, so that several pages can be
  // prepared against one backend.
  const open = async () => {
    const client = await openClient('/region', { backend })
    await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
    await client.click('ASSIGN')
    await client.choose('Technician', 'Imran Sheikh')
    return client
  }
  const lost = await open()
  // The rows reach the backend but the answer does not, so the ticket is still open although a
  // technician has been put on it.
  lost.cutOff('POST', ASSIGNMENT)
  await lost.click('Submit')
  await lost.see('The ticket was not assigned to the technicians')

  const late = await open()
  const colleague = await signIn('Manager', 'acme', backend)
  // The status changes behind the back of the page that is already open. Its entries must be
  // refused, not written over the colleague's.
  await colleague('PUT', `/tapi/assign_techie/${id}`, { ticket_detail_params: { status: 'Assigned' } })
  await late.click('Submit')
  await late.see('This ticket has changed in the meantime. Its status is now "Assigned".')
  // Opens the ticket again, so that the last attempt meets just the rows left by the lost one.
  await colleague('PUT', `/tapi/assign_techie/${id}`, { ticket_detail_params: { status: 'Open' } })

  const next = await open()
  await next.click('Submit')
  await until(() => ticketIn(backend, 'T-201').status === 'Assigned', 'the technician')
  const rows = backend
    .rows('fms_ticket_detail_allocation')
    .filter((row) => row.ticket_id === id && row.active)
  // The comparison also checks the length: exactly one active row may remain, although the same
  // technician was sent twice.
  expect(rows).toMatchObject([{ assigned_to: 4 }])
})

// The two cases break off at different points. After the first, the checklist is stored but the
// work has not ended; after the second, the work has ended but the ticket does not say so.
test.each([
  ['POST', 'multiple_insert_tkt_chckpoints'],
  ['PUT', 'close_tkt_allocation/:id/4'],
])('ends work from a new page after the connection was lost during %s %s', async (method, last) => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-205')
  // Goes through the form up to its submission, and cuts the connection on request. The second
  // call uses a new page, which knows nothing of the first attempt.
  const end = async (breaksOff: boolean) => {
    const client = await openClient('/ticket_work', { backend, as: 'technician', width: 390 })
    await client.click('L-008')
    if (breaksOff) client.cutOff(method, `tapi/${last.replace(':id', String(id))}`)
    await client.click('RUNNING SUCCESSFULLY')
    await client.fill('Comment', 'Done')
    await client.click('submit')
    return client
  }
  const lost = await end(true)
  await lost.click('Read the meters')
  await lost.click('SUBMIT')
  await lost.see('was not saved')
  const next = await end(false)
  // With a stored checklist the user is asked whether to fill it in again. In the other case the
  // own work has already ended, so there is no question.
  if (method === 'POST') await next.click('No')
  await until(() => ticketIn(backend, 'T-205').status === 'Awaiting response', 'the end of the work')
})

test('closes a ticket with its last technician even if the server does not count them', async () => {
  // Without data the count in `closeSteps` becomes NaN, so the end of the ticket has to be judged
  // by the allocations themselves.
  const nothing = () => ({ data: null })
  const backend = withChangedResponse(createBackend(), 'get_tkt_sts_count', nothing)
  const { id: ticket_id } = ticketIn(backend, 'T-205')
  const rows = () => backend.rows('fms_ticket_detail_allocation').filter((row) => row.ticket_id === ticket_id)
  const call = await signIn('Administrator', 'acme', backend)
  // With this value the ticket goes on when all of its technicians have finished, and not after
  // the first.
  const all = { fms_ticket_detail_allocation_params: { assigned_status: 1 } }
  await call('PUT', `/tapi/emp_start_tkt_allocate/${ticket_id}/4`, all)
  // A copy of the technician's row for user 2, who is already done. The blank id keeps it from
  // taking that of the original.
  const colleague = { ...rows()[0], id: undefined, assigned_to: 2, status: 'Completed' }
  backend.insert('fms_ticket_detail_allocation', colleague)
  const client = await openClient('/ticket_work', { backend, as: 'technician', width: 390 })
  await client.click('L-008')
  await client.click('RUNNING SUCCESSFULLY')
  await client.click('submit')
  await client.click('Read the meters')
  await client.click('SUBMIT')
  // The user is the last one working, so ending their work must move the ticket on.
  await until(() => ticketIn(backend, 'T-205').status === 'Awaiting response', 'the end of the work')
})

test("keeps a technician's comment for another outcome, and shows it while others still work", async () => {
  const backend = createBackend()
  const { id: ticket_id } = ticketIn(backend, 'T-205')
  const call = await signIn('Administrator', 'acme', backend)
  const all = { fms_ticket_detail_allocation_params: { assigned_status: 1 } }
  await call('PUT', `/tapi/emp_start_tkt_allocate/${ticket_id}/4`, all)
  const own = backend.row('fms_ticket_detail_allocation', { ticket_id })
  // The copy keeps the status of the original, so a second technician is still at work when the
  // user ends.
  backend.insert('fms_ticket_detail_allocation', { ...own, id: undefined, assigned_to: 2 })
  const client = await openClient('/ticket_work', { backend, as: 'technician', width: 390 })
  await client.click('L-008')
  await client.click('SHUTDOWN')
  // Typed for one outcome and expected in the form of the other after the switch.
  await client.fill('Comments', 'Rope replaced')
  await client.click('RUNNING SUCCESSFULLY')
  expect(await client.valueOf('Comment')).toBe('Rope replaced')
  await client.click('Back')
  // Staying after "Back" must keep the form and its comment, which is submitted next.
  await client.click('Stay')
  await client.click('submit')
  await client.click('Read the meters')
  await client.click('SUBMIT')
  // The own work is stored, but the ticket waits for the colleague.
  await client.see('Your part of T-205 is done. Not everyone has finished yet.')
  await client.click('History')
  // The comment must be visible to the technician although no line has been written in the
  // ticket's history yet.
  await client.see('Completed By: Imran Sheikh Comments: Rope replaced')
})

test('keeps a ticket open while an action is being saved', async () => {
  const backend = createBackend()
  const { handle } = backend
  let save = () => {}
  // Stays pending until `save` is called, which lets the test decide when the server answers.
  const saving = new Promise<void>((end) => (save = end))
  backend.handle = async (request) => {
    // Holds back the first request of a pause, and no others.
    if (request.url.includes('tkt_hold_cmt')) await saving
    return handle(request)
  }
  const client = await openClient('/ticket_work', { backend, as: 'technician' })
  await client.click('L-008')
  await client.click('SHUTDOWN')
  await client.fill('Comments', 'The rope is worn')
  await client.click('submit')
  // The key may be pressed only once saving has begun; before that, the question about unsaved
  // changes would be right.
  await expect.poll(() => document.querySelector('[aria-label="Please wait"]')).not.toBeNull()
  const dialog = document.querySelector('[role="dialog"]')!
  dialog.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
  await settle()
  // Escape must neither close the dialog nor ask about changes that are just being saved.
  expect(client.reads('Your changes are not saved yet')).toBe(false)
  save()
  await client.see('Ticket Pause Successfully')
})

test('saves the checklist of a reopened ticket again, although there is an older one', async () => {
  const backend = createBackend()
  const { id: ticket_id } = ticketIn(backend, 'T-205')
  // Stands for the round before the ticket was reopened. It belongs to user 4, the technician, so
  // the client asks whether to fill the checklist in again.
  const older = backend.insert('checkpoints', { ticket_id, users_id: 4, checked: false })
  const client = await openClient('/ticket_work', { backend, as: 'technician', width: 390 })
  await client.click('L-008')
  await client.click('RUNNING SUCCESSFULLY')
  await client.click('submit')
  await client.see('You have already filled in this checklist. Fill it in again?')
  await client.click('Yes')
  await client.click('Read the meters')
  // Fails the new checklist. The older row must not make the client believe on the retry that it
  // was stored after all.
  client.fail('POST', 'tapi/multiple_insert_tkt_chckpoints')
  await client.click('SUBMIT')
  await client.see('The checklist was not saved')
  await client.click('submit')
  await client.missAfterwards('Location_out')
  // Ids grow with each insertion, so this leaves out the older row and keeps what the test has
  // saved.
  const points = backend.rows('checkpoints').filter((row) => row.ticket_id === ticket_id && row.id > older.id)
  expect(points.filter(({ checked }) => checked)).toHaveLength(1)
})

test('lets a supervisor assign a ticket, and shows later why it was cancelled', async () => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-201')
  const client = await openClient('/ticket_work', { backend, as: 'manager', width: 390 })
  await client.click('Pending')
  await client.click('JP-101')
  await client.click('ASSIGN')
  await client.choose('Technician', 'Imran Sheikh')
  await client.fill('Description', 'Bring oil')
  await client.click('Submit')
  await client.see('Ticket Assigned Successfully')
  // The date of the assignment is stored with its time to the second, after a space.
  expect(ticketIn(backend, 'T-201')).toMatchObject({
    status: 'Assigned',
    assigned_date: expect.stringMatching(`^${today()} \\d\\d:\\d\\d:\\d\\d$`),
  })

  // Once assigned, the ticket is looked up in the list of the technician who received it.
  await client.click('Team')
  await client.click('Tickets of Imran')
  await client.fill('Search', 'T-201')
  await client.click('JP-101')
  await client.click('CANCEL')
  await client.fill('Cancel Reason', 'Called twice')
  await client.click('OK')
  await until(() => ticketIn(backend, 'T-201').status === 'Cancel', 'the end of the ticket')
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'view' })
  await client.click('Ticket History')
  // Both texts come from the history: the reason written when cancelling, and below it the
  // description given when assigning.
  await client.see('Comments: Called twice')
  await client.see('Comments: Bring oil')
})

test.each([
  // The client remembers the dates of earlier tests, so each one needs a later date.
  ['in "Tickets"', '/fms_tickets', 9, false],
  ['on "Ticket work"', '/ticket_work', 10, false],
  ['except for its history', '/fms_tickets', 11, true],
])(
  'lists a planned visit taken back %s under "Other Tickets" before its day',
  async (_, page, days, fails) => {
    // The ticket keeps its date.
    const backend = createBackend({ withProposals: false })
    const { lift_id, entity_id, customer_id } = ticketIn(backend, 'T-205')
    const visit = {
      ticket_code: 'T-901',
      status: 'Assigned',
      auto_assign: true,
      auto_save_flag: 1,
      active: true,
    }
    // Far enough ahead to lie outside the present day, and different in each case. A date used
    // before might be answered from what the client remembers.
    const ticket_date = dayjs().add(days, 'day').format('YYYY-MM-DD')
    const { id } = backend.insert('ticket_detail', { ...visit, lift_id, entity_id, customer_id, ticket_date })
    const staff = { ticket_id: id, ticket_no: 'T-901', assigned_to: 4, status: 'Assigned', active: true }
    backend.insert('fms_ticket_detail_allocation', staff)
    const client = await openClient('/fms_tickets', { backend })
    // Opens the list before the ticket is taken back. It must be loaded anew later, or the visit
    // would be missing from it.
    await client.click('Other Tickets')
    await client.see('Request Id')
    await client.click('Scheduled Tickets')
    if (page === '/ticket_work') {
      await client.goTo(page)
      await client.show('/one', TicketPanel, { ticketId: id, since: { date: today(), time: '11:00' } })
    } else await client.click('Edit Ticket T-901')
    await client.click('REASSIGN')
    // Fails the last request of `reassignSteps`, after the ticket has been opened again. The list
    // must be renewed even though the action as a whole has failed.
    if (fails) client.fail('PUT', 'tapi/reassign_tkt_hstry/T-901')
    // Limits the next clicks to the dialog, as the button that opened it has the same label.
    const question = await client.beside('Confirmation - Reassign Ticket')
    await question.click('REASSIGN')
    await until(() => ticketIn(backend, 'T-901').status === 'Open', 'the open ticket')
    if (fails) {
      await client.see('still shows its previous history')
      await question.click('CLOSE')
    } else if (page === '/fms_tickets') await client.click('ASSIGN')
    if (page === '/ticket_work') await client.goTo('/fms_tickets')
    await client.click('Other Tickets')
    await client.fill('Search', 'T-901')
    await client.click('Search for this text')
    // The visit still has its future date and must be found although that day has not come.
    await until(() => client.offers('Edit Ticket T-901'), 'the visit')
  },
)

test('no longer shows the assignment of a ticket that was taken back', async () => {
  const backend = createBackend({ withProposals: false })
  const { lift_id, entity_id } = ticketIn(backend, 'T-205')
  // The row still names who assigned it and when, although its status is "Open". The screen must
  // go by the status.
  const former = { assigned_by: 1, assigned_date: today() }
  const ticket = { ticket_code: 'T-902', status: 'Open', lift_id, entity_id, active: true, ...former }
  const { id } = backend.insert('ticket_detail', ticket)
  const client = await openClient('/region', { backend })
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  await client.see('Assigned on: not yet assigned Assigned by: --')
})

test('still lists the tickets of today when the date of a new ticket has passed', async () => {
  // Later than the dates of earlier tests, which the client remembers.
  const day = dayjs().add(12, 'day').format('YYYY-MM-DD')
  const client = await openClient(`/fms_tickets?tab=other_tickets&date=${day}`)
  // The end of the period in the latest request, or undefined while none has been sent.
  const lastDay = () => client.sent('GET', 'tapi/get_tickets_landing_tbl_otdata').at(-1)?.query.get('to_date')
  await until(() => Boolean(lastDay()), 'the list')
  // Moves the clock one day past the date in the address, as if the page had been left open since.
  vi.setSystemTime(dayjs().add(13, 'day').toDate())
  document.dispatchEvent(new Event('visibilitychange'))
  // `today` follows the moved clock, so the period must now reach the day after `day`.
  await until(() => lastDay() === today(), 'the tickets of today')
})

test('reloads the tickets when the user returns to the window, but at most once a minute', async () => {
  const client = await openClient('/fms_tickets')
  const loaded = () => client.sent('GET', 'tapi/get_tickets_landing_tbl').length
  // Stands for a return to the window; the client takes the event as a sign to look for news.
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  await until(() => loaded() === 1, 'the list')
  // Comes right after the first load and must not cause a request.
  comeBack()
  vi.setSystemTime(dayjs().add(2, 'minute').toDate())
  // Two returns in quick succession after two minutes: the first reloads, and the second falls
  // within the new minute.
  comeBack()
  comeBack()
  await until(() => loaded() > 1, 'the next tickets')
  // One request at the start and one after the pause. The early return or the double one would
  // make it three.
  expect(loaded()).toBe(2)
})

test.each([
  ['T-204', 'finished', 'Completed', 'REASSIGN'],
  ['T-207', 'paused it', 'Pause', 'UNPAUSE'],
])('warns before %s is taken back from technicians who have %s', async (code, _, status, action) => {
  const backend = createBackend()
  const { id } = ticketIn(backend, code)
  const staff = { ticket_id: id, ticket_no: code, active: true }
  // Adds user 2 beside the technicians already on the ticket, with work that would be lost if it
  // were taken back.
  backend.insert('fms_ticket_detail_allocation', { ...staff, assigned_to: 2, status })
  const client = await openClient('/ticket_work', { backend })
  await client.show('/one', TicketPanel, { ticketId: id, since: { date: today(), time: '11:00' } })
  await client.click(action)
  await client.see('Their work so far will no longer count')
})

test('says that a ticket is paused only to users who cannot resume it', async () => {
  const backend = createBackend()
  const { handle } = backend
  let load = () => {}
  const loading = new Promise<void>((end) => (load = end))
  backend.handle = async (request) => {
    // Holds back the roles, so that the ticket is on the screen before it is known what the user
    // may do.
    if (request.url.includes('get_roles_logged_data')) await loading
    return handle(request)
  }
  const open = async (as: 'admin' | 'technician') => {
    const client = await openClient('/region', { backend, as })
    const { id } = ticketIn(backend, 'T-207')
    await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
    await client.see('Assigned To: Imran')
    return client
  }
  const message = 'This ticket is paused until it is assigned again.'
  const admin = await open('admin')
  // The ticket is loaded but the roles are not. The message must not appear for a moment and then
  // vanish.
  expect(admin.reads(message)).toBe(false)
  load()
  await until(() => admin.offers('UNPAUSE'), 'the administrator')
  // Now it is known that this user can resume the ticket, so the message would be wrong.
  expect(admin.reads(message)).toBe(false)
  const technician = await open('technician')
  await technician.see(message)
})

test('lets an administrator take back any ticket whose technicians have left', async () => {
  const backend = createBackend({ withProposals: false })
  const admin = await signIn('Administrator', 'acme', backend)
  // Makes user 4 inactive, so the tickets assigned to that user no longer have an active
  // technician.
  await admin('PUT', '/tapi/users/4/false/false/inactivate', {})
  const client = await openClient('/region', { backend })
  const open = (code: string) =>
    client.show(`/${code}`, ViewTicketDetails, { ticket_id: ticketIn(backend, code).id, mode: 'edit' })
  // The requests for inactive users, which the client should send only where it needs them.
  const leavers = () =>
    client.sent('GET', 'tapi/users').filter(({ query }) => query.get('active') === 'false')
  await open('T-203')
  await until(() => client.offers('REASSIGN'), 'the actions of a planned visit')
  // A planned visit offers the action anyway, so nobody has to be looked up.
  expect(leavers()).toEqual([])

  await open('T-206')
  await client.click('REASSIGN')
  await (await client.beside('Confirmation - Reassign Ticket')).click('REASSIGN')
  await until(() => ticketIn(backend, 'T-206').status === 'Open', 'the open ticket')
  // The other ticket needs the lookup, and one request is enough for it.
  expect(leavers()).toHaveLength(1)
})

// A row gives who was taken off, the order of the technicians and the actions expected. Being
// first is no use to somebody who was taken off, while the second moves up when the first is gone.
test.each([
  ['the user was taken off it', 'imran', ['imran', 'gopal'], []],
  ['the technician before the user was taken off it', 'gopal', ['gopal', 'imran'], ['TRAVEL']],
])('knows whose turn it is on a ticket if %s', async (_, former, order, offered) => {
  const backend = createBackend()
  const { id } = ticketIn(backend, 'T-202')
  const idOf = (name: string) => backend.row('users', { email: `${name}@acme.co` }).id
  const withFormer = withChangedResponse(
    backend,
    'get_tkt_allocation_data',
    eachRow((row) => (row.assigned_to === idOf(former) ? { ...row, status: 'Open' } : row)),
  )
  // Wraps the backend a second time, so both answers are changed: the state of the rows and the
  // order.
  const inOrder = withChangedResponse(withFormer, 'get_tktallocate_data_order', () => ({
    data: order.map((name) => ({ assigned_to: idOf(name) })),
  }))
  const client = await openClient('/region', { backend: inOrder, as: 'technician' })
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  // Waits for the ticket to be shown, so that a missing action is not just one that has yet to
  // appear.
  await client.see('Ticket Category:')
  expect(['TRAVEL'].filter((action) => client.offers(action))).toEqual(offered)
})

test('does not let technicians travel to a ticket that was taken back in the meantime', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = ticketIn(backend, 'T-203')
  const client = await openClient('/region', { backend, as: 'technician' })
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  // The form for the journey is open before the ticket is taken away, so the page still has the
  // old state.
  await client.click('TRAVEL')
  const admin = await signIn('Administrator', 'acme', backend)
  const { id: allocation } = backend.row('fms_ticket_detail_allocation', { ticket_id: id })
  // The same entries as in the first two steps of `reassignSteps`, sent by another user.
  const former = { reassign_tkt_allocate: { status: 'Open', active: false } }
  await admin('PUT', `/tapi/reassign_tkt_allocation/${allocation}`, former)
  await admin('PUT', `/tapi/reassign_tkt_detail/${id}`, { reassign_tkt_detail: { status: 'Open' } })
  await client.click('submit')
  await client.see('This ticket has changed in the meantime. Its status is now "Open".')
  // The refused journey must not have changed the ticket to "Travel Started".
  expect(ticketIn(backend, 'T-203').status).toBe('Open')
})

test("moves a ticket to a supervisor's own list when they take it back from a team member", async () => {
  const client = await openClient('/ticket_work', { as: 'manager', width: 390 })
  await client.click('Team')
  await client.click('Tickets of Imran')
  await client.click('L-010')
  await client.click('UNPAUSE')
  // Before confirming, the supervisor sees why the technician paused.
  await client.see('Paused: "Belt ordered"')
  await client.click('OK')
  // Waits for the ticket to close before looking for it in the other list.
  await client.missAfterwards('Ticket Category:')
  await client.click('Pending')
  await client.click('L-010')
  await client.click('History')
  // The history must still tell who had the ticket and why it was paused, although it has been
  // taken back.
  await client.see('Taken back from Imran Sheikh. Paused by Imran Sheikh: Belt ordered')
  await client.click('ASSIGN')
})

/** The first bytes of a PNG image. */
const PNG = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])

test('uploads the signed voucher before it closes a ticket', async () => {
  const backend = createBackend()
  const { lift_id, entity_id } = ticketIn(backend, 'T-205')
  const ticket = { ticket_code: 'T-903', status: 'Awaiting response', lift_id, entity_id, active: true }
  const { id } = backend.insert('ticket_detail', ticket)
  const client = await openClient('/region', { backend })
  await client.show('/one', ViewTicketDetails, { ticket_id: id, mode: 'edit' })
  await client.attach('Physical Voucher Attachment', new File([PNG], 'voucher.png'))
  // The upload fails, so the request that closes the ticket must not be sent: a closed ticket
  // could no longer show the voucher.
  client.fail('POST', 'api/image_upload_base_object')
  await client.click('CONFIRM')
  await client.see('The voucher was not saved, so the ticket was not closed')
  expect(ticketIn(backend, 'T-903').status).toBe('Awaiting response')
  // The file stays chosen, so pressing again uploads it and goes on to close the ticket.
  await client.click('CONFIRM')
  await client.see('Ticket closed Successfully')
  const { physical_voucher_attachment } = ticketIn(backend, 'T-903')
  // Not the '0' that `confirmSteps` sends for a ticket without a voucher.
  expect(physical_voucher_attachment).toMatch(/voucher\.png$/)
})

test('restores what was typed in an action after a reload in the background', async () => {
  const backend = createBackend()
  const open = async () => {
    const client = await openClient('/ticket_work', { backend, as: 'technician', width: 390 })
    await client.click('L-008')
    return client
  }
  const client = await open()
  await client.click('RUNNING SUCCESSFULLY')
  await client.fill('Comment', 'Rope replaced')
  // A phone may discard a page in the background without further notice, so hiding it is the
  // moment at which entries have to be kept.
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  // A copy, as opening the next client may change the storage.
  const rescued = { ...sessionStorage }
  visibility.mockRestore()
  // Starts on another page, so that the kept entries are back in place before the ticket is
  // opened.
  const next = await openClient('/region', { backend, as: 'technician', width: 390 })
  Object.assign(sessionStorage, rescued)
  await next.goTo('/ticket_work')
  await next.click('L-008')
  // The time is that of the clock set before the test.
  await next.see('Restored from 12:00, not saved yet')
  expect(await next.valueOf('Comment')).toBe('Rope replaced')
})

// Applies to the tests above as well, since hooks hold for the whole file wherever they stand.
afterEach(() => void vi.useRealTimers())

test('checks in at the place chosen first, even if the user clicks a different one in the meantime', async () => {
  const client = await openClient('/ticket_work', { as: 'technician' })
  device = NEXT_STREET
  let tell = () => {}
  // Keeps the answer back: `tell` delivers the position when the test calls it, as a slow device
  // would.
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) => {
    tell = () => found({ coords: device } as GeolocationPosition)
  })
  await client.click('Others')
  await client.click('Check in')
  // The position must have been asked for, or `tell` would still be the empty function.
  await vi.waitFor(() => expect(navigator.geolocation.getCurrentPosition).toHaveBeenCalled())
  // Switches to another place while the first check-in is still waiting for the position.
  for (const button of document.querySelectorAll('button'))
    if (button.textContent === 'Branch') button.click()
  tell()
  await client.see('Checked in at')
  // The flags show which place was stored: the one chosen when the button was pressed.
  expect(client.backend.rows('fms_attendance')).toMatchObject([{ others_flag: true, branch_flag: false }])
})

test('checks in at the branch on the first day, when the server finds nothing about the technician', async () => {
  const backend = withoutEmptyLists(createBackend(), 404)
  const client = await openClient('/ticket_work', { backend, as: 'technician' })
  const { id } = backend.row('users', { email: 'imran@acme.co' })
  // Says that there is no known location for this user either. A 404 here means that nothing was
  // found and must not block the check-in.
  client.fail('GET', `tapi/employee_location_details/${id}`, 404)
  await client.click('Branch')
  await client.click('Check in')
  await client.see('Checked in at')
})

test('checks in at the lift that was typed last, and at none if its code does not exist', async () => {
  const client = await openClient('/ticket_work', { as: 'technician' })
  await (await client.beside('Check in')).click('Lift')
  await client.choose('Lift Code', 'L-008')
  // Typing over the code must undo the earlier choice, or the check-in would go to L-008.
  await client.fill('Lift Code', 'L-999')
  await client.click('Check in')
  await client.see('Choose the lift first.')
  // The code is still being searched for when the button is pressed.
  await client.fill('Lift Code', 'L-006')
  await client.click('Check in')
  await client.see('Checked in at')
  const { id } = client.backend.row('lift', { lift_code: 'L-006' })
  // Exactly one row: the refused attempt stored nothing, and the second waited for the lift that
  // was typed last.
  expect(client.backend.rows('fms_attendance')).toMatchObject([{ lift_id: id }])
})

test('uses the branch as the place of work if only the home address is known', async () => {
  // Puts the home about 0.68 km from the device, which stays at its default position. Measured
  // against that address, the check-in would be refused.
  const home = { ...NEXT_STREET, primary_work_location: '0' }
  const backend = withChangedResponse(
    createBackend(),
    'employee_location_details',
    eachRow((place) => ({ ...place, ...home })),
  )
  const client = await openClient('/ticket_work', { backend, as: 'technician' })
  await client.click('Branch')
  await client.click('Check in')
  await client.see('Checked in at')
})

test('proposes the time when the phone was last taken out as the start of a journey', async () => {
  setClock(9, 5)
  const client = await openClient('/ticket_work', { as: 'technician', width: 390 })
  await client.see('L-006')
  // The page has been open since 09:05, but the phone is taken out again at 14:20.
  vi.setSystemTime(new Date().setHours(14, 20))
  document.dispatchEvent(new Event('visibilitychange'))
  await client.click('L-006')
  await client.click('TRAVEL')
  // Neither the time when the page was opened nor an empty field.
  expect(await client.valueOf('Travel Start Time')).toBe('14:20')
})

test('ends a night shift after midnight, and accepts no end of work in the future', async () => {
  setClock(23, 50)
  // Kept before midnight, as `today` gives the next day once the clock has moved on.
  const tonight = today()
  const client = await openClient('/ticket_work', { as: 'technician', width: 390 })
  await client.click('Others')
  await client.click('Check in')
  await client.see('Checked in at 23:50')
  // Hour 24 rolls over to the next day, so this is 00:20 after the night of the check-in.
  vi.setSystemTime(new Date().setHours(24, 20, 0))
  document.dispatchEvent(new Event('visibilitychange'))
  await client.click('Check out for yesterday')
  await client.click('Check out')
  await client.see('Checked-Out at')
  const [shift] = client.backend.rows('fms_attendance')
  // The shift stays with the day on which it began, although it ended on the next.
  expect(shift).toMatchObject({ visit_date: tonight, out_time: expect.stringMatching('00:20') })

  await client.click('Pending')
  await client.click('L-008')
  await client.click('RUNNING SUCCESSFULLY')
  expect(await client.valueOf('End Date')).toBe(shownDate(today()))
  expect(await client.valueOf('End Time')).toBe('00:20')
  // With the new date still entered, 23:50 lies almost a whole day ahead of 00:20.
  await client.fill('End Time', '23:50')
  await client.click('submit')
  await client.see('This is in the future')
  // The same time on the evening before is in the past and is accepted, so the checklist follows.
  await client.fill('End Date', shownDate(tonight))
  await client.click('submit')
  await client.see('Read the meters')
})
