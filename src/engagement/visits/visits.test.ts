/*
 * Checks how visits are planned, listed, moved, attended, cancelled and logged. The first tests
 * call the helpers from './visit' with plain values. The others drive the screens by their labels
 * and visible text, and then look at the requests that were sent or the rows that were stored.
 * They wait for a visible result before they look, because saving is asynchronous. Tests that need
 * special records, failures or delays prepare the back end or the client before the action
 * concerned. Names such as Sunrise Towers and ids such as visit 4 come from the test data, so a
 * change there affects many tests at once.
 */
import { expect, test } from 'vitest'
import { h } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import LeaveQuestion from '@/kit/forms/LeaveQuestion.vue'
import { dayjs } from '@/kit/values/dates'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { hidePage } from '../../../test/hidden-page'
import { dueFirst, isLogged, newVisit, visitBody, type Visit } from './visit'
import VisitsDetailShow from './VisitsDetailShow.vue'

test('assigns a visit to only one person, and completes its times with seconds', () => {
  const writer = { user: '7', entity: '1' }
  // The team member is added after newVisit has built the plan, so visitBody has to blank the
  // other assignment field itself or pass it on empty.
  const plan = { ...newVisit('2027-01-04', '09:30'), assign_to_team_member: 5 }
  expect(visitBody(plan, writer)).toMatchObject({
    assign_to_team_member: 5,
    assign_tome: '',
    in_time: '09:30:00',
    created_by: '7',
  })
  // Both fields are set here, 5 for the team member and '7' for the user. The user's own
  // assignment wins and the other is blanked, so the visit does not end up with two people.
  expect(visitBody({ ...plan, assign_tome: '7' }, writer)).toMatchObject({
    assign_to_team_member: '',
    assign_tome: '7',
  })
})

// Text made of digits does not count as a name, so '12' and '0' are treated like an empty contact
// person. The form for logged visits refuses '12' as well, as a later test shows.
test.each([
  ['Ila Sethi', true],
  ['12', false],
  ['0', false],
  ['', false],
  [null, false],
])('treats a visit with the contact person %j as logged: %s', (contact_person, logged) =>
  expect(isLogged({ contact_person })).toBe(logged),
)

test('lists the visits that are due first, then the earlier ones with the latest first', () => {
  // Days are counted from today because the order depends on the current date. With fixed dates,
  // the planned visits would become past ones and the expected order would change.
  const day = (days: number) => dayjs().add(days, 'day').format('YYYY-MM-DD')
  const visits = [
    [-2, '09:00'],
    [1, '08:00'],
    [0, '15:00:00'],
    [-1, '10:00'],
    [0, '9:30'],
  ] as const
  // The position in the list becomes the id. The expected order is therefore today 9:30 (4), today
  // 15:00 (2), tomorrow (1), yesterday (3) and two days ago (0). The times differ in form on
  // purpose for the check: compared as plain text, '15:00:00' would come before '9:30'.
  const rows = visits.map(([days, in_time], id) => ({ id, sat_date: day(days), in_time }) as Visit)
  expect(dueFirst(rows).map(({ id }) => id)).toEqual([4, 2, 1, 3, 0])
})

// Each case gives the fields to fill in and the times expected in the request. A new start without
// a new end must send null for the end, since leaving the field out would not tell the server to
// clear it.
test.each([
  ['keeps the planned times', {}, { in_time: '17:00:00' }],
  [
    'clears the end time for another start',
    { 'Start Time': '18:15' },
    { in_time: '18:15:00', out_time: null },
  ],
  ['sends a new end time', { 'End Time': '19:00' }, { in_time: '17:00:00', out_time: '19:00:00' }],
])('a visit moved to another day %s', async (_, entries, times) => {
  const client = await openClient('/welcome')
  const value = client.backend.row('clientvisits', { in_time: '17:00:00' })
  // The details are shown alone on a route of their own, so the test does not depend on a list to
  // reach the visit. The cast turns off the type check of the props.
  await client.show('/visit', () => h(VisitsDetailShow, { value } as never), {})
  await client.click('Reschedule')
  // Dates are typed with the day first, so this is 5 January, sent as 2099-01-05.
  await client.fill('From Date', '05-01-2099')
  for (const [label, time] of Object.entries(entries)) await client.fill(label, time)
  await client.click('Save')
  await client.see('Visit Rescheduled Sucessfully')
  const { body } = client.sent('PUT', `tapi/clientvisits/${value.id}`)[0]!
  // Compares the whole body, so a further field with a value would fail the test. In the first
  // case, an end time must not be sent at all.
  expect(body).toEqual({ clientvisits: { sat_date: '2099-01-05', ...times } })
})

test('offers purposes without an active visit type under "Others"', async () => {
  const backend = createBackend()
  // The purpose points to visit type 99, which is not among the active ones. It must still be
  // reachable, and the attendance must keep 99 as its visit type.
  backend.insert('purposeofmeeting', { name: 'Farewell', active: true, entity_id: 1, visittype_id: 99 })
  const client = await openClient('/visits/landing', { backend })
  await client.click('Attendance Sunrise Towers')
  await client.click('Others')
  await client.click('Farewell')
  await client.click('Submit')
  await client.missAfterwards('Comments')
  expect(client.sent('POST', 'tapi/visittransaction')[0]?.body).toMatchObject({
    visittransaction: { visittype_id: 99 },
  })
})

test("fills in a customer's address, but does not replace a location that the user has typed", async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  // The two address lines are expected as one location, joined by a comma and a space.
  await call('PUT', '/tapi/customer/1', { customer: { address_1: '4 Dock Road', address_2: 'Gate 2' } })
  const client = await openClient('/visits/landing?flag=add', { backend })
  await client.choose('Customer', 'Sunrise Towers')
  await expect.poll(() => client.valueOf('Location')).toBe('4 Dock Road, Gate 2')
  // This customer supplies no address. The location was filled in and not typed, so it is emptied
  // instead of keeping the address of Sunrise Towers.
  await client.choose('Customer', 'Lake View Hospital')
  await expect.poll(() => client.valueOf('Location')).toBe('')
  await client.fill('Location', 'At the station')
  await client.choose('Customer', 'Sunrise Towers')
  // Company still held the previous customer, so its change proves that the new choice has been
  // applied. Without this wait, the location could be read before anything had a chance to
  // overwrite it.
  await expect.poll(() => client.valueOf('Company')).toBe('Sunrise Towers')
  expect(await client.valueOf('Location')).toBe('At the station')
})

test('moves the name of a new customer to "Company", but not half a name if a customer is chosen', async () => {
  const client = await openClient('/visits/landing?flag=add')
  // Types into the customer field without choosing from the list, then returns what Company holds.
  async function companyFor(typed: string) {
    await client.fill('Customer', typed)
    return client.valueOf('Company')
  }
  // The space at the end is dropped on the way to Company.
  expect(await companyFor('Ila Towers ')).toBe('Ila Towers')
  expect(await companyFor('sunrise')).toBe('sunrise')
  await client.fill('Company', 'Typed by hand')
  // Once Company has been typed by hand, a name typed under Customer no longer replaces it.
  expect(await companyFor('Ila Towers')).toBe('Typed by hand')

  // Otherwise a new name would not replace that of the customer chosen before.
  await client.choose('Customer', 'Sunrise Towers')
  await expect.poll(() => client.valueOf('Company')).toBe('Sunrise Towers')
  // While a customer is chosen, 'lake' may be the start of a search for Lake View Hospital, so
  // Company keeps the chosen name. The full new name 'Ila Towers' further down does replace it.
  expect(await companyFor('lake')).toBe('Sunrise Towers')
  await client.click('Clear Customer')
  expect(await client.valueOf('Company')).toBe('')
  await client.choose('Customer', 'Sunrise Towers')
  await expect.poll(() => client.valueOf('Company')).toBe('Sunrise Towers')
  await client.fill('Customer', 'Ila Towers')
  expect(await client.valueOf('Company')).toBe('Ila Towers')
})

test('restores a logged visit after a reload in the background, but not in another company', async () => {
  const client = await openClient('/logvisit/add')
  await client.fill('Company', 'Ila Towers')
  const restore = hidePage()
  for (const ENTITY_ID of ['1', '2']) {
    // Starts on another page, because the company of the session has to be set before the form
    // opens and looks for a visit to restore.
    const next = await openClient('/profile')
    restore()
    session.store({ ENTITY_ID })
    await next.goTo('/logvisit/add')
    // The visit was entered in company 1, so it must come back there, with the note that it is not
    // saved, while company 2 gets an empty form.
    await expect.poll(() => next.valueOf('Company')).toBe(ENTITY_ID === '1' ? 'Ila Towers' : '')
    expect(next.reads('not saved yet')).toBe(ENTITY_ID === '1')
  }
})

test('updates a restored visit if the server had saved it before the page was reloaded', async () => {
  const client = await openClient('/logvisit/add')
  await client.fill('Company', 'Ila Tower')
  await client.fill('Contact Person', 'Ravi Das')
  // The back end stores the visit, but the user sees a failed connection. The form therefore still
  // counts it as unsaved when the page is hidden.
  client.cutOff('POST', 'tapi/clientvisits')
  await client.click('Save')
  await client.see('cannot be reached')
  const restore = hidePage()
  // Uses the same back end, so the row from the first attempt is still there after the reload.
  const next = await openClient('/profile', { backend: client.backend })
  restore()
  await next.goTo('/logvisit/add')
  await next.see('not saved yet')
  await next.fill('Company', 'Ila Towers')
  await next.fill('Date', '04-01-2027')
  await next.click('Save')
  await next.at('/logvisit')
  const visits = client.backend
    .rows('clientvisits')
    .filter(({ contact_person }) => contact_person === 'Ravi Das')
  // Matching against a list of one also checks its length. A second row for Ravi Das would fail,
  // and so would a first row that still had the company 'Ila Tower'.
  expect(visits).toMatchObject([{ company: 'Ila Towers', sat_date: '2027-01-04', status: 'Attended' }])
})

test("replaces the previous customer's address in a saved visit", async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  await call('PUT', '/tapi/customer/1', { customer: { address_1: '4 Dock Road' } })
  await call('PUT', '/tapi/customer/2', { customer: { address_1: '9 Lake Road' } })
  // Gives the stored visit exactly the address of its customer. That is how the form can tell that
  // the location was filled in, although nobody has typed in it since it was opened.
  await call('PUT', '/tapi/clientvisits/4', { clientvisits: { location: '4 Dock Road' } })
  const client = await openClient('/visits/landing', { backend })
  await client.click('Edit Sunrise Towers')
  // Waits until the form has asked for the current customer, whose address is needed for that
  // comparison, before another one is chosen.
  await expect.poll(() => client.sent('GET', 'tapi/customer/1')).toHaveLength(1)
  await client.choose('Customer', 'Lake View Hospital')
  await expect.poll(() => client.valueOf('Location')).toBe('9 Lake Road')
})

test('does not save a second attendance on a retry', async () => {
  const client = await openClient('/visits/landing')
  await client.see('Sunrise Towers')
  await client.click('Attendance Sunrise Towers')
  await client.click('Service')
  await client.click('Inspection')
  // An attendance takes two requests: a POST for the transaction, then a PUT for the status of the
  // visit. Failing the second leaves the transaction saved and the visit still open.
  client.fail('PUT', 'tapi/clientvisits/4')
  await client.click('Submit')
  await client.see('Not saved')
  await client.click('Submit')
  await client.see('Attended')
  expect(client.sent('POST', 'tapi/visittransaction')).toHaveLength(1)
  // Takes the last PUT, since the failed one may be listed too. It carries the status alone, so it
  // cannot overwrite other fields of the visit.
  expect(client.sent('PUT', 'tapi/clientvisits/4').at(-1)?.body).toEqual({
    clientvisits: { status: 'Attended' },
  })
})

test('tells the user that an attendance was saved without later changes', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/visits/landing', { backend })
  await client.click('Attendance Sunrise Towers')
  await client.see('Comments')
  client.fail('PUT', 'tapi/clientvisits/4')
  await client.click('Submit')
  await client.see('Not saved')
  // The transaction was already saved with the first click, so this comment comes too late for it.
  // The retry only completes the status, and the user has to be told that the comment is missing.
  await client.fill('Comments', 'Wants an offer')
  await client.click('Submit')
  await client.see('without your later changes')
  await client.see('Attended')
  expect(client.sent('POST', 'tapi/visittransaction')).toHaveLength(1)
  expect(backend.row('clientvisits', { id: 4 })).toMatchObject({ status: 'Attended' })
})

test('does not record the purpose chosen for one visit with the next', async () => {
  const client = await openClient('/visits/landing')
  await client.click('Attendance Sunrise Towers')
  await client.click('Service')
  await client.click('Inspection')
  // Leaves the dialog with Service and Inspection still chosen. If that choice survived, the next
  // visit would be recorded with it instead of its own type 2 and purpose 2.
  await client.click('Back')
  await client.click('Attendance Lake View Hospital')
  await client.see('Comments')
  await client.click('Submit')
  await client.missAfterwards('Comments')
  expect(client.sent('POST', 'tapi/visittransaction').at(-1)?.body).toMatchObject({
    visittransaction: { company: 'Lake View Hospital', visittype_id: 2, pomeeting_id: 2 },
  })
})

test('clears the dialogs between visits, and does not cancel a visit that has been attended', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const client = await openClient('/visits/landing', { backend })
  await client.click('Cancel Sunrise Towers')
  await client.fill('Reason For Cancel', 'Closed today')
  await client.click('Back')
  await client.click('Cancel Lake View Hospital')
  expect(await client.valueOf('Reason For Cancel')).toBe('')
  const { id } = backend.row('clientvisits', { company: 'Lake View Hospital' })
  // Changes the visit outside the client while its cancel dialog is open, so the page still shows
  // an outdated status.
  await call('PUT', `/tapi/clientvisits/${id}`, { clientvisits: { status: 'Attended' } })
  await client.click('Save')
  await client.see('This visit has already been attended')
  // The client must read the current status before it writes. The change made through `call` does
  // not count among the requests of the client.
  expect(client.sent('PUT', `tapi/clientvisits/${id}`)).toEqual([])
})

test('keeps changes that others have made to a visit, and rejects edits once it is cancelled', async () => {
  const client = await openClient('/visits/landing')
  await client.click('Edit Sunrise Towers')
  await client.fill('Location', 'Gate 2')
  // Writes to the stored visit directly, behind the form that is already open.
  const change = (clientvisits: object) => $tenant.put('clientvisits/4', { clientvisits })
  await change({ other_notes: 'Ask for the caretaker' })
  await client.click('Save')
  await client.see('Visit Updated Sucessfully')
  // The form was opened before the note was added. Sending its old copy of the note would erase
  // the new one, so both values have to be present.
  expect(client.backend.row('clientvisits', { id: 4 })).toMatchObject({
    location: 'Gate 2',
    other_notes: 'Ask for the caretaker',
  })
  await client.click('Edit Sunrise Towers')
  await client.fill('Location', 'Gate 3')
  await change({ status: 'Cancelled' })
  await client.click('Save')
  await client.see('This visit has already been cancelled.')
})

test("shows a visit assigned by someone else as the user's own, and lets them reassign it", async () => {
  const backend = createBackend()
  const asha = backend.row('users', { email: 'asha@acme.co' })
  const visit = { ...newVisit('2027-01-04', '09:30'), company: 'Attendance', status: 'Scheduled' }
  const vikram = backend.row('users', { email: 'vikram@acme.co' })
  // One user has planned the visit and another is to carry it out, which keeps the creator and the
  // assignee apart in the checks below.
  const planned = { assign_to_team_member: asha.id, created_by: vikram.id, active: true, entity_id: 1 }
  const { id } = backend.insert('clientvisits', { ...visit, ...planned })
  const client = await openClient('/visits/landing', { backend })
  await client.see('04-01-2027')
  expect(client.offers('Reschedule Attendance'), 'its day is fixed').toBe(false)
  await client.click('Edit Attendance')
  await client.see('Assign to me')
  // The choice of a person is hidden while the visit is assigned to the user. Clicking 'Assign to
  // me' switches that off and brings the choice up.
  expect(client.reads('Assign To')).toBe(false)
  await client.click('Assign to me')
  await client.choose('Assign To', 'Vikram')
  await client.click('Save')
  await client.see('Visit Updated Sucessfully')
  expect(backend.row('clientvisits', { id }).assign_to_team_member).toBe(vikram.id)
  // The visit still belongs to Vikram, who has planned it.
  const { body } = client.sent('PUT', `tapi/clientvisits/${id}`)[0]!
  // Passes if the creator is left out or is someone else. The id is compared as text because
  // created_by is sent as text.
  expect(body).not.toHaveProperty('clientvisits.created_by', String(asha.id))
})

test('requires a name as the contact person of a logged visit, and keeps entries while the customer loads', async () => {
  const client = await openClient('/logvisit/add')
  await client.choose('Fill in from a customer', 'Sunrise Towers')
  await client.see('Log a visit')
  // Typed while the customer may still be loading. If its contact person replaced '12', the entry
  // would be a valid name, the visit would be saved and the expected message would not appear.
  await client.fill('Contact Person', '12')
  await client.fill('Company', 'Sunrise')
  await client.click('Save')
  await client.see('Enter a name')
  expect(client.sent('POST', 'tapi/clientvisits')).toEqual([])
})

test('keeps a company typed while the customer is being found, and selects a filled-in one', async () => {
  const backend = createBackend()
  // Keeps the real handler, because the property is replaced below and the replacement still has
  // to call it.
  const { handle } = backend
  let answer = () => {}
  // The function given to a promise runs at once, so `answer` already belongs to the new promise
  // when `hold` returns.
  const hold = () => new Promise<void>((resolve) => (answer = resolve))
  let held = hold()
  backend.handle = async (request) => {
    // Holds back both the search for customers and the loading of a single one. `held` is read at
    // each request, so a later promise applies to later requests.
    if (/getCustomerbyType|customer\/\d/.test(request.url)) await held
    return handle(request)
  }
  const client = await openClient('/logvisit/add', { backend })
  await client.fill('Fill in from a customer', 'Sunrise Towers')
  await client.fill('Company', 'Sunrise Block B')
  answer()
  // A filled mobile number proves that the customer has arrived. Only then does an unchanged
  // company show that the typed one was kept.
  await expect.poll(() => client.valueOf('Mobile')).not.toBe('')
  expect(await client.valueOf('Company')).toBe('Sunrise Block B')

  // Has to be renewed before the choice, because the earlier promise is resolved and would let the
  // requests through.
  held = hold()
  await client.choose('Fill in from a customer', 'Lake View Hospital')
  const company = [...document.querySelectorAll('input')].find(({ value }) => value === 'Sunrise Block B')!
  // This time the company was typed before the customer was chosen, so it is replaced. As the
  // field has the focus, its new text is selected, from 0 to 18 for 'Lake View Hospital', and
  // typing overwrites it.
  company.focus()
  answer()
  await expect.poll(() => company.value).toBe('Lake View Hospital')
  await expect.poll(() => [company.selectionStart, company.selectionEnd]).toEqual([0, company.value.length])
})

test('does not save a visit on Enter in its date, because more fields follow', async () => {
  const client = await openClient('/logvisit/add')
  await client.fill('Date', '04-01-2027')
  // The event must be cancelable, or defaultPrevented would stay false whatever the form did.
  // Preventing the default keeps the browser from submitting the form.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  const date = [...document.querySelectorAll('input')].find(({ value }) => value === '04-01-2027')
  date!.dispatchEvent(enter)
  expect(enter.defaultPrevented).toBe(true)
})

test('fills in a logged visit from a customer that was just added', async () => {
  const client = await openClient('/logvisit/add')
  await client.click('Add customer')
  // Limits the next steps to the new panel, since the visit form has a 'Contact Person' field too.
  const form = await client.beside('Add Customer')
  await form.fill('Name', 'Hill Top')
  await form.fill('Contact Person', 'Ravi Das')
  await form.click('Add')
  await expect.poll(() => client.valueOf('Company')).toBe('Hill Top')
  expect(await client.valueOf('Contact Person')).toBe('Ravi Das')
})

test('takes the company from the list if the customer cannot be loaded, and names no person', async () => {
  const client = await openClient('/visits/landing?flag=add')
  await client.choose('Customer', 'Sunrise Towers')
  await expect.poll(() => client.valueOf('Company')).toBe('Sunrise Towers')
  await client.fill('Contact Person', 'Ila Sethi')
  const { id, email, mobile } = client.backend.row('customer', { name: 'Lake View Hospital' })
  // Only the details fail, while the list of customers still works. Company, email and mobile
  // number can therefore come from the list, but the typed 'Ila Sethi' belongs to the previous
  // customer and must not be sent.
  client.fail('GET', `tapi/customer/${id}`)
  await client.choose('Customer', 'Lake View Hospital')
  await client.see('The contact of this customer could not be loaded')
  await client.click('Save')
  await client.see('Visit Added Sucessfully')
  expect(client.sent('POST', 'tapi/clientvisits')[0]?.body).toMatchObject({
    clientvisits: { company: 'Lake View Hospital', name: '', email, mobile_no: mobile },
  })
})

test('saves an unplanned attendance once despite a lost response', async () => {
  const client = await openClient('/visits/landing')
  await client.click('Attendance')
  client.loseResponse('POST', 'tapi/visittransaction')
  // After the lost response, the client looks for the attendance on the server. As that fails too,
  // it can only say that the outcome is unknown. The next click finds the saved attendance and
  // does not post again.
  client.fail('GET', 'tapi/visittransaction')
  await client.click('Submit')
  await client.see('This may not have been saved')
  await client.click('Submit')
  await client.missAfterwards('Attendance without a planned visit')
  expect(client.sent('POST', 'tapi/visittransaction')).toHaveLength(1)
})

test.each(['clientvisits/4', 'visittype', 'purposeofmeeting'])(
  'opens the attendance of a visit at once, but does not submit it before "%s" has been loaded',
  async (address) => {
    const { backend, release } = heldBack(address)
    const client = await openClient('/visits/landing', { backend })
    await client.click('Attendance Sunrise Towers')
    await client.see('Comments')
    // The dialog is open but cannot be submitted yet, because type 3 and purpose 3 are not settled
    // until the held request has been answered.
    expect(client.offers('Submit')).toBe(false)
    release()
    await client.click('Submit')
    await client.missAfterwards('Comments')
    expect(client.sent('POST', 'tapi/visittransaction')[0]?.body).toMatchObject({
      visittransaction: { visittype_id: 3, pomeeting_id: 3 },
    })
  },
)

/** Returns a back end that does not respond to one address until `release` is called. */
function heldBack(address: string) {
  const backend = createBackend()
  const { handle } = backend
  let release = () => {}
  // The promise assigns its resolver to `release` at once, so the value returned below is the real
  // one and not the empty function.
  const released = new Promise<void>((resolve) => (release = resolve))
  backend.handle = async (request) => {
    // Any address that contains the text is held. After the release, waiting requests go on and
    // later ones pass without delay.
    if (request.url.includes(address)) await released
    return handle(request)
  }
  return { backend, release }
}

test('still asks before it discards entries after an attendance was recorded', async () => {
  const { backend, release } = heldBack('purposeofmeeting')
  const client = await openClient('/welcome', { backend })
  const value = backend.row('clientvisits', { company: 'Lake View Hospital' })
  // Only these components are rendered, so the question about leaving has to be added for it to
  // appear.
  await client.show('/visit', () => [h(VisitsDetailShow, { value } as never), h(LeaveQuestion)], {})
  await client.click('Closed')
  await client.see('Comments')
  expect(client.offers('Submit'), 'the visit type is not known yet').toBe(false)
  release()
  await client.click('Submit')
  await client.missAfterwards('Comments')
  expect(client.sent('POST', 'tapi/visittransaction')[0]?.body).toMatchObject({
    visittransaction: { visittype_id: 2, pomeeting_id: 2 },
  })
  await client.click('Cancel')
  // These entries are made after the attendance was saved. That save must not leave the page
  // believing that nothing can be lost any more.
  await client.fill('Reason For Cancel', 'Closed today')
  // Not awaited, because the navigation is held up by the question that the next line looks for.
  void client.goTo('/visits/landing')
  await client.see('Leave without saving?')
})

test("cancels a visit from the day's work, and then offers no more actions", async () => {
  const client = await openClient('/show_list')
  await client.click('Items')
  await client.click('Visits (1)')
  await client.click('Lake View Hospital')
  const pane = await client.beside('Vists Details')
  await pane.click('Cancel')
  // Goes through the client and not the pane, as the dialog for the reason is not part of the
  // details.
  await client.fill('Reason For Cancel', 'Closed today')
  await client.click('Save')
  await client.see('Visit Cancelled Sucessfully')
  expect(client.sent('PUT', 'tapi/clientvisits/3').at(-1)?.body).toEqual({
    clientvisits: { status: 'Cancelled', reason: 'Closed today' },
  })
  // Opens the visit again to check that the new status has reached the list and that its actions
  // are gone.
  await client.click('Lake View Hospital')
  await client.see('CANCELLED')
  expect(client.reads('ACTIONS')).toBe(false)
})

test.each(['clientvisits/4', 'purposeofmeeting'])(
  'records an attendance although "%s" cannot be loaded',
  async (address) => {
    const client = await openClient('/visits/landing')
    // A refused request must not block the attendance, whereas one that is still pending does, as
    // the test with held requests shows.
    client.fail('GET', `tapi/${address}`, 403)
    await client.click('Attendance Sunrise Towers')
    await client.click('Submit')
    await client.see('Attended')
  },
)

test.each([
  ['admin', /Customer : Sunrise Towers .* Customer : Harbour Mall .* Only planned visits/],
  ['user', 'No planned visit has been attended yet'],
] as const)(
  'lists the planned visits that were attended if attendances are not listed: %s',
  async (as, shown) => {
    const backend = createBackend({ withProposals: false })
    const client = await openClient('/visits/landing', { backend, as })
    await client.click('Attended')
    await client.see(shown)
    // Checked after the expected text has appeared, since an empty page would pass too. The visit
    // to this customer has not been attended.
    expect(client.reads('Lake View Hospital')).toBe(false)
  },
)
