/*
 * Drives the page that raises tickets through a test client, and compares the messages on it with
 * the rows that end up in the test backend. Most tests begin with `enterCall`, which selects lift
 * L-001, and end with `callsIn`, which finds the raised tickets by their contact number. Several
 * tests replace the backend's `handle` to delay or fail responses. They do so after `enterCall`,
 * because that needs working searches.
 */
import { expect, test } from 'vitest'
import { dayjs } from '@/kit/values/dates'
import { createBackend } from '../../../../backend/backend'
import { eachRow, withChangedResponse, without } from '../../../../test/changed-response'
import { openClient } from '../../../../test/client'
import { settle } from '../../../../test/person'

/** Finds a lift and enters the details of a call from Rekha. */
async function enterCall(client: Awaited<ReturnType<typeof openClient>>) {
  await client.choose('Lift Code', 'L-001')
  // The lift is loaded after its code was chosen, so the other fields are filled only once it is
  // shown.
  await client.see('Ticket for L-001')
  await client.fill('Contact Person Name', 'Rekha')
  // `callsIn` looks for this number, so the two must stay the same.
  await client.fill('Contact Person Number', '98100')
  await client.choose('Ticket Category', 'Breakdown')
}
/**
 * Returns the text of the whole field around the focused element, or undefined if the focus is
 * outside a field. Tests therefore look for the label within it.
 */
const focusedField = () => document.activeElement!.closest('.v-input')?.textContent
const callsIn = (backend: ReturnType<typeof createBackend>) =>
  backend.rows('ticket_detail').filter(({ contact_person_number }) => contact_person_number === '98100')

test.each([
  ['contains ids', {}],
  ['contains only ticket numbers', { tkt_id: undefined }],
])('raises a ticket only once after a lost response, if the ticket history %s', async (_, known) => {
  // Only the response is changed, not the stored rows. In the second case `tkt_id` is overwritten
  // with undefined, which leaves the ticket number to recognise a ticket by.
  const backend = withChangedResponse(
    createBackend(),
    'get_ticket_history_dtl',
    eachRow((ticket) => ({ ...ticket, ...known })),
  )
  const client = await openClient('/fms_ticket_add', { backend })
  await enterCall(client)
  await client.fill('From Date', '')
  client.loseResponse('POST', 'tapi/ticket_detail')
  await client.click('Raise Ticket')
  await client.see('Ticket Raised Successfully')
  const [raised, ...others] = callsIn(client.backend)
  // The lost response must lead neither to a second ticket nor, as checked below, to a second
  // history entry.
  expect(others).toEqual([])
  const history = client.backend.rows('fmsticket_detail_history')
  expect(history.filter(({ ticket_no }) => ticket_no === raised!.ticket_code)).toHaveLength(1)
})

test('lists earlier tickets without ids, and looks up an id only to open one', async () => {
  const backend = withChangedResponse(createBackend(), 'get_ticket_history_dtl', without(['tkt_id']))
  const client = await openClient('/fms_ticket_add', { backend })
  await client.choose('Lift Code', 'JP-101')
  await client.click('Ticket history')
  await client.see('T-103')
  // A function, because the requests are counted twice: none after the list is shown, and one
  // after a ticket is opened.
  const lookups = () => client.sent('POST', 'tapi/to_get_all_mstr_custom_route')
  expect(lookups()).toEqual([])
  await client.click('View T-103')
  await client.see('View Ticket : T-103')
  expect(lookups()).toHaveLength(1)
})

test('does not raise a second ticket when the user corrects one that was saved after all', async () => {
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  // The connection stays down until `reconnect`, so the page cannot find out at once that the
  // ticket was saved.
  client.cutOff('POST', 'tapi/ticket_detail')
  await client.click('Raise Ticket')
  await client.see('The ticket was not raised')
  client.reconnect()
  await client.fill('Contact Person Name', 'Rekha Rao')
  await client.click('Raise Ticket')
  await client.see('Your later changes are not in it')
  // The saved ticket already belongs to a lift, so no other one can be searched for.
  expect(client.offers('Search lifts')).toBe(false)
  await client.click('Raise Ticket')
  await client.see('Ticket Raised Successfully')
  // Matching an array also compares its length, so this proves that there is one ticket and that
  // it has the name from before the correction.
  expect(callsIn(client.backend)).toMatchObject([{ contact_person_name: 'Rekha' }])
})

test('raises no ticket for a lift that was found before the search was changed', async () => {
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  // Changing a search field makes the lift found earlier invalid, even though no new search has
  // run.
  await client.choose('Customer Name', 'Green Acres')
  await client.click('Raise Ticket')
  await client.see('Press "Search lifts" and select one')
  expect(callsIn(client.backend)).toEqual([])
  await client.fill('Customer Name', '')
  await client.choose('Lift Code', 'L-002')
  await client.see('Ticket for L-002')
  await client.click('Raise Ticket')
  await client.see('Ticket Raised Successfully')
  const { id } = client.backend.row('lift', { lift_code: 'L-002' })
  expect(callsIn(client.backend)).toMatchObject([{ lift_id: id }])
})

test('continues with the contact person after a lift was selected in the list', async () => {
  const client = await openClient('/fms_ticket_add')
  await client.choose('Customer Name', 'Sunrise Towers')
  await client.click('Search lifts')
  await client.click('Select')
  await client.see('Ticket for L-001')
  // Polled, because the focus may move only after the lift is shown.
  await expect.poll(focusedField).toContain('Contact Person Name')
})

/** Holds all responses back until the returned function is called. */
function holdResponses({ backend }: Awaited<ReturnType<typeof openClient>>) {
  const { handle } = backend
  let answer = () => {}
  // The promise runs this function at once, so `answer` is already the real release function when
  // it is returned.
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Requests wait here before they reach the backend. Calling `answer` releases all of them, and
  // later ones pass without delay.
  backend.handle = (request) => held.then(() => handle(request))
  return answer
}

/** Makes all searches for lift codes fail. A late search of the previous test could use up a single failure. */
function failSearches({ backend }: Awaited<ReturnType<typeof openClient>>) {
  const { handle } = backend
  // Other requests still succeed, so a ticket raised by mistake would be stored and noticed.
  backend.handle = async (request) =>
    request.url.includes('get_lift_code') ? { status: 500, headers: {}, body: '{}' } : handle(request)
}

/** Types a lift code, but does not leave its field. */
async function typeCode(code: string) {
  const label = [...document.querySelectorAll('label')].find((one) => one.textContent === 'Lift Code')!
  // Skips hidden inputs, which would not react to typing.
  const field = label.closest('.v-input')!.querySelector<HTMLInputElement>('input:not([type="hidden"])')!
  field.focus()
  await settle()
  field.value = code
  // Setting `value` from a script fires no event, so the page has to be told of the change.
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await settle()
  return {
    async press(key: string) {
      // A key event made by a script does not trigger the browser's own action. Tab does not move
      // the focus, for instance, which is why tests call `leave` after it.
      field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
      await settle()
    },
    async leave() {
      field.blur()
      await settle()
    },
  }
}

test('continues with the contact person if Enter chose the lift code, but not after a click', async () => {
  const client = await openClient('/fms_ticket_add')
  // Puts the focus in the field without typing, so that the first half of the test can show that a
  // click leaves it there.
  await typeCode('')
  await client.choose('Lift Code', 'L-001')
  await client.see('Ticket for L-001')
  expect(focusedField()).toContain('Lift Code')

  const field = await typeCode('L-002')
  const found = () => [...document.querySelectorAll('[role="option"]')].map((one) => one.textContent)
  // Enter must choose from the new results, so the test waits until L-002 is the only option.
  await expect.poll(found).toEqual(['L-002'])
  await field.press('Enter')
  expect(focusedField()).toContain('Contact Person Name')
  await client.see('Ticket for L-002')
  // Checked again, because the arrival of the lift must not move the focus either.
  expect(focusedField()).toContain('Contact Person Name')
})

test('continues after Enter while the lift is being found, and waits for it before raising the ticket', async () => {
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  const answer = holdResponses(client)

  const field = await typeCode('L-002')
  await field.press('Enter')
  expect(focusedField()).toContain('Contact Person Name')
  // The whole name is selected, from 0 to 5 for "Rekha", so typing would replace it.
  expect(document.activeElement).toMatchObject({ selectionStart: 0, selectionEnd: 'Rekha'.length })
  await client.missAfterwards('Ticket for L-001')
  // The search for L-002 is still held back here. The ticket may be raised only after `answer`,
  // and for the new lift.
  await client.click('Raise Ticket')
  answer()
  await client.see('Ticket Raised Successfully')
  const { id } = client.backend.row('lift', { lift_code: 'L-002' })
  expect(callsIn(client.backend)).toMatchObject([{ lift_id: id }])
})

test.each([
  ['an unknown code', 'L-999', 'Enter', 'No lift has the code L-999.'],
  ['half a code', 'L-0', 'Click', 'No lift has the code L-0.'],
  ['a code that could not be searched for', 'L-002', 'Tab', 'The lifts could not be loaded.'],
])('raises no ticket for the previous lift after %s', async (_, code, key, message) => {
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  // Comes after `enterCall`, which has to find L-001 first.
  if (key === 'Tab') failSearches(client)
  const field = await typeCode(code)
  // "Click" stands for leaving the field with the mouse, so no key is pressed and only the focus
  // is lost.
  if (key !== 'Click') await field.press(key)
  await field.leave()
  await client.see(message)
  await client.click('Raise Ticket')
  await client.see('Please select a Lift')
  expect(callsIn(client.backend)).toEqual([])
})

test('selects no lift that is found after "Clear"', async () => {
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  const answer = holdResponses(client)
  // Leaving the field starts a search whose response is held back until the form has been cleared.
  await (await typeCode('L-002')).leave()
  await client.click('Clear')
  answer()
  await settle()
  await client.click('Raise Ticket')
  // This message shows that the form is empty, so the late response had its chance to fill in a
  // lift.
  await client.see('Contact Person Name is required')
  expect(client.reads('Ticket for L-002')).toBe(false)
})

test.each([
  ['L-999', 'at once'],
  ['L-999', 'after the search'],
  ['L-002', 'at once'],
])('keeps the selected lift if Escape has cancelled the code %s %s', async (code, moment) => {
  const isSearched = moment === 'after the search'
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  const field = await typeCode(code)
  // Only L-999 is used with this wait, because L-002 would be found.
  if (isSearched) await client.see('Nothing found')
  await field.press('Escape')
  // A list without entries opens again by itself.
  if (isSearched) await new Promise((resolve) => setTimeout(resolve, 300))
  // Leaving the field normally takes over a typed code. After Escape it must not, whether the code
  // exists or not.
  await field.press('Tab')
  await field.leave()
  await client.click('Raise Ticket')
  await client.see('Ticket Raised Successfully')
  const { id } = client.backend.row('lift', { lift_code: 'L-001' })
  expect(callsIn(client.backend)).toMatchObject([{ lift_id: id }])
})

test('keeps a typed comment until it is added to the list', async () => {
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  await client.fill('Customer Comment', "Door doesn't close")
  expect(await client.valueOf('Customer Comment')).toBe("Door doesn't close")
  await client.click('Raise Ticket')
  await client.see('Not on the list')
  expect(callsIn(client.backend)).toEqual([])

  await client.click('Add Customer Comment')
  const dialog = await client.beside('Add Customer Comment')
  // The dialog starts with the typed text, so the user does not have to enter it twice.
  expect(await dialog.valueOf('Customer Comment')).toBe("Door doesn't close")
  await dialog.click('add')
  await client.missAfterwards('Add Customer Comment')
  await client.click('Raise Ticket')
  await client.see('Ticket Raised Successfully')
  // The ticket must refer to the entry that the dialog has just created, and not merely contain
  // the text.
  const { id } = client.backend.row('global_mstr', { name: "Door doesn't close" })
  expect(callsIn(client.backend)).toMatchObject([{ customer_comment_id: id }])
})

test.each([
  ['replaced', 'lift does not MOVE', 'Lift does not move'],
  ['cleared', '', undefined],
])('raises a ticket once an unknown comment has been %s', async (_, text, name) => {
  // The typed text matches an entry regardless of case, so "lift does not MOVE" gives the id of
  // "Lift does not move". An emptied field is stored as null.
  const client = await openClient('/fms_ticket_add')
  await enterCall(client)
  await client.fill('Customer Comment', 'Stuck')
  await client.fill('Customer Comment', text)
  await client.click('Raise Ticket')
  await client.see('Ticket Raised Successfully')
  const customer_comment_id = name ? client.backend.row('global_mstr', { name }).id : null
  expect(callsIn(client.backend)).toMatchObject([{ customer_comment_id }])
})

test('chooses a comment that was typed before the list had loaded', async () => {
  const backend = createBackend()
  let load = () => {}
  const loading = new Promise<void>((end) => (load = end))
  const handle: typeof backend.handle = async (request) => {
    if (request.url.includes('get_Customercomment_data')) await loading
    // The override goes into a copy of the backend, so this still calls the original `handle` and
    // not itself.
    return backend.handle(request)
  }
  const client = await openClient('/fms_ticket_add', { backend: { ...backend, handle } })
  await client.fill('Customer Comment', 'Lift does not move')
  await client.click('Raise Ticket')
  await client.see('Not on the list')
  load()
  // The message must go away when the list arrives, without the text being typed again.
  await client.missAfterwards('Not on the list')
})

test('raises and assigns a ticket with the calls that every server supports', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/fms_ticket_add', { backend })
  await enterCall(client)
  // A later day shows that the list opens on the date of the ticket and not on today's.
  const day = dayjs().add(3, 'day')
  await client.fill('Ticket Date', day.format('DD-MM-YYYY'))
  await client.click('Raise Ticket')
  await client.at(`/fms_tickets?tab=other_tickets&date=${day.format('YYYY-MM-DD')}`)
  // Also proves that the ticket exists. Its code is needed to find it in the list, and its id to
  // check the status below.
  const [{ id, ticket_code }] = callsIn(backend) as [{ id: number; ticket_code: string }]
  await client.fill('Search', ticket_code)
  await client.click('Search for this text')
  await client.click(`Edit Ticket ${ticket_code}`)
  await client.click('ASSIGN')
  await client.choose('Technician', 'Imran Sheikh')
  await client.click('Submit')
  await client.see('Ticket Assigned Successfully')
  expect(backend.row('ticket_detail', { id }).status).toBe('Assigned')
  // The date is sent as noon local time, so that the day survives the conversion to UTC. At
  // UTC+5:30, noon becomes 06:30 on the same day, whereas midnight would become 18:30 on the day
  // before.
  expect(client.sent('POST', 'tapi/ticket_detail')[0]!.body).toMatchObject({
    ticket_detail: { ticket_date: day.startOf('day').hour(12).toDate().toISOString() },
  })
})
