/*
 * Drives the list of items through the page as a user would: it clicks, fills in filters and reads
 * the visible text. Tests that need particular records insert them into a backend first and hand
 * it to `openClient`, while the others use the records that are already there. Since the page
 * updates with a delay, a test waits for a text or a condition before it checks that something is
 * absent.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { onWednesday } from '../../../../test/clock'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'

/** Presses the card that contains a text, wherever it is in the card. */
async function openCard(client: Awaited<ReturnType<typeof openClient>>, text: string) {
  // Waits until the text is shown, because the query below runs only once and would find no card
  // in a list that is still loading.
  await client.see(text)
  const cards = [...document.querySelectorAll<HTMLElement>('.card-button')]
  cards.find(({ textContent }) => textContent.includes(text))!.click()
}

test('lets the user work on a task beside the list, but only view the tasks of others', async () => {
  onWednesday()
  const client = await openClient('/my_items_list', { as: 'manager' })
  await client.click('PLAN THE ROUTES')
  await client.click('reassign')
  await client.choose('Department', 'Service')
  await client.choose('Assign to', 'Farah Khan')
  // Switches to another action and back, to show that the chosen assignee survives the change.
  await client.click('abandoned')
  await client.click('reassign')
  expect(await client.valueOf('Assign to')).toBe('Farah Khan')
  await client.click('submit')
  await client.see('Select Task from left Section')
  const rows = client.backend.rows('reassigned_tasks')
  expect(rows.at(-1)).toMatchObject({ checklist_subtasks_id: 0 })

  await client.click('Show the filters')
  await client.choose('Users', 'Imran Sheikh')
  await client.click('Apply')
  await client.click('ANSWER OPEN CALLS')
  // Makes sure that the pane is open. Before that, `Actions` would be missing anyway and the next
  // check would prove nothing.
  await client.see('Task Details')
  await until(() => !client.reads('Actions'), 'no actions')
})

test('lists only the tickets that the shown user has to act on', async () => {
  const backend = createBackend()
  const [vikram, imran] = ['Vikram Nair', 'Imran Sheikh'].map((name) => backend.row('users', { name }).id)
  // All five are assigned to Vikram, so only the status and `raised_by` decide. A ticket that
  // awaits a response is listed for the person who raised it, not for its assignee.
  const tickets = [
    { tkt_id: 'OPEN' },
    { tkt_id: 'DONE', ticket_status: 'Closed' },
    { tkt_id: 'DROPPED', ticket_status: 'Cancelled' },
    { tkt_id: 'IMRAN RESPONDS', ticket_status: 'Awaiting response', raised_by: imran },
    { tkt_id: 'VIKRAM RESPONDS', ticket_status: 'Awaiting response', raised_by: vikram },
  ]
  for (const ticket of tickets)
    backend.insert('tickets', { assigned_to: [vikram], assigned_date: '2026-12-20', entity_id: 1, ...ticket })
  const client = await openClient('/my_items_list', { as: 'manager', backend })
  await client.click('Ticket')
  await client.see('OPEN')
  expect(tickets.filter(({ tkt_id }) => client.reads(tkt_id))).toEqual([tickets[0], tickets[4]])
})

test("lists a colleague's earliest work, also if it was handed over, until another day is entered", async () => {
  const backend = createBackend()
  const { id: users_id } = backend.row('users', { name: 'Imran Sheikh' })
  const { id: checklist_tasks_id } = backend.row('chcklist_tasks', { name: 'Plan the routes' })
  const work = { users_id, checklist_tasks_id, frequency: 'Weekly', start_date: '2026-01-05' }
  backend.insert('assigned_tasks', { ...work, status: 'reassigned' })
  const client = await openClient('/my_items_list', { as: 'manager', backend })
  await client.click('Show the filters')
  // Kept to show later that the start date returns to this value once the colleague is no longer
  // chosen.
  const own = await client.valueOf('From')
  await client.choose('Users', 'Imran Sheikh')
  await client.click('Apply')
  await client.see('05-01-2026')
  expect(await client.valueOf('From')).toBe('05-01-2026')
  await client.choose('Users', 'Vikram Nair')
  await client.click('Apply')
  // Polls, because the field changes only some time after the click on Apply.
  await expect.poll(() => client.valueOf('From')).toBe(own)

  // A date that the user typed must stay. The work of 5 January lies before 1 June, so it has to
  // remain hidden although the colleague is chosen again.
  await client.fill('From', '01-06-2026')
  await client.choose('Users', 'Imran Sheikh')
  await client.click('Apply')
  await client.missAfterwards('PLAN THE ROUTES')
  expect(await client.valueOf('From')).toBe('01-06-2026')
})

test('says how many visits of earlier days are still open', async () => {
  const backend = createBackend()
  const created_by = backend.row('users', { name: 'Vikram Nair' }).id
  // The three visits differ only in their status, and just one of them may count as open.
  for (const status of ['Scheduled', 'Attended', 'Cancelled'])
    backend.insert('clientvisits', { company: 'Old Mill', sat_date: '2026-01-05', status, created_by })
  const client = await openClient('/my_items_list', { as: 'manager', backend })
  await client.click('Visits')
  await client.see('Still open from earlier days: 1. Close them under')
  // Open visits of earlier days are counted in the message but not listed.
  expect(client.reads('Old Mill')).toBe(false)
})

test('shows in each tab how many items a search finds', async () => {
  const client = await openClient('/my_items_list', { as: 'manager' })
  await client.see('PLAN THE ROUTES')
  await client.fill('Search', 'plan the')
  await client.see('Checklist (1) Ticket (0) Case (0)')
  await client.fill('Search', 'hand over')
  await client.see('Checklist (0) Ticket (0)')
  // Rules out only zero, so the test does not depend on how many cases match.
  expect(client.reads('Case (0)')).toBe(false)
})

// The last value is what the user presses to leave the ticket: the tab beside the list, or the
// Back button on a phone.
test.each([
  ['beside the list', 1024, 'Ticket'],
  ['on a phone', 390, 'Back'],
])('keeps what was typed into a ticket %s while another one is open', async (_, width, back) => {
  const client = await openClient('/my_items_list', { as: 'manager', width })
  const open = (ticket: string) => openCard(client, ticket)
  await client.click('Ticket')
  await open('TKT-1002')
  await client.click('Hold')
  await client.fill('Comments', 'Waits for a part')
  await client.click(back)
  await open('TKT-1010')
  // Waits until the form of the first ticket is gone. `paneKey` contains the id for tickets, so
  // the second one gets a pane of its own, and the typed comment has to survive that change.
  await until(() => !client.reads('Comments'), 'the other ticket')
  await client.click(back)
  await open('TKT-1002')
  expect(await client.valueOf('Comments')).toBe('Waits for a part')
})

test('keeps the open form when a phone is turned', async () => {
  const client = await openClient('/my_items_list', { as: 'manager', width: 390 })
  await openCard(client, 'Plan the routes')
  await client.click('abandoned')
  await client.fill('Comments', 'The road is closed')
  // Turns the phone to the wide layout and back. Back is offered only below 577 px, so waiting for
  // it ensures that the layout has changed before the comment is read.
  for (const width of [780, 390]) {
    client.resize(width)
    await until(() => client.offers('Back') === width < 577, `the layout for ${width} px`)
    expect(await client.valueOf('Comments')).toBe('The road is closed')
  }
})
