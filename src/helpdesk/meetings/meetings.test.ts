/*
 * Tests the meetings page through its visible labels, against a backend held in the test, and then
 * compares the stored rows. The scenarios cover raising tickets from actions, the focus on
 * opening, restoring unsaved minutes, merging the work of two people, and decisions on discussion
 * points. Requests are made to fail or lose their response at chosen moments, so these settings
 * must come before the click that sends the request. Where a page is reopened, the second client
 * gets the backend of the first, which carries the stored data over.
 */
import { expect, it } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { shownDate, today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { hidePage } from '../../../test/hidden-page'
import type { Meeting } from './meeting'

it('raises one ticket for each action, names those that failed, and retries only these', async () => {
  const backend = createBackend()
  const asha = backend.row('users', { email: 'asha@acme.co' })
  const rule = backend.insert('minutes_tenant', { name: 'Shift change', notice_days: '7', entity_id: 1 })
  // Functions rather than values, because the rows are compared again after each attempt to save.
  const raised = () =>
    backend
      .rows('tickets')
      .filter(({ description }) => ['Oil the doors', 'Buy lamps'].includes(String(description)))
  const stored = () => backend.row('meeting', { meeting_id: rule.id })

  const client = await openClient('/meetings', { backend })
  await client.click('Schedule Shift change')
  await client.fill('Date', shownDate(today()))
  await client.see('Days of notice needed: 7')
  // A date far in the future leaves more than the seven days of notice, so the hint has to
  // disappear.
  await client.fill('Date', '05-01-2037')
  await client.missAfterwards('Days of notice')
  await client.fill('Time', '10:00')
  client.loseResponse('POST', 'tapi/meeting')
  await client.click('Save')
  await client.click('Add Minutes Shift change')
  const { id } = stored()
  await client.fill(`Minutes (ME${id}-1)`, 'Oil the doors')
  await client.choose('Type', 'Action')
  await client.choose('Assigned to', 'Asha Rao')
  await client.click('Add minute')
  // With two items on the page, "Type" and "Assigned to" occur twice. The fields are therefore
  // looked up beside the code of the second item.
  const second = await client.beside(`ME${id}-2`)
  await second.fill(`Minutes (ME${id}-2)`, 'Buy lamps')
  await second.choose('Type', 'Action')
  await second.choose('Assigned to', 'Asha Rao')

  // The two settings apply to successive requests. The first ticket is stored although its
  // response is lost, and the second is refused, so the message may name only the second item.
  client.loseResponse('POST', 'tapi/tickets')
  client.fail('POST', 'tapi/tickets')
  await client.click('Save')
  await client.see(`no ticket was raised for ME${id}-2`)
  await client.click('OK')
  // Only the action with a ticket is recorded as an action point. The array must match in length,
  // so a second entry would fail the test.
  expect([raised().length, stored().action_points]).toMatchObject([1, [{ minutes: 'Oil the doors' }]])

  // The user switches to another company, but the remaining tickets still belong to the first one.
  session.store({ ENTITY_ID: '2' })
  // This attempt raises the remaining ticket but can't store the minutes. The next click on "Save"
  // must then store them without raising a third ticket, which the exact lists of two below check.
  client.fail('PUT', `tapi/meeting/${id}`)
  await client.click('Save')
  await client.see('The minutes were not saved, but the tickets are raised')
  expect(raised().map(({ entity_id }) => entity_id)).toEqual([1, 1])
  await client.click('Save')
  await client.see('Assigned Sucessfully. Due by ')
  expect(raised().map(({ ticket_status, assigned_to }) => [ticket_status, assigned_to])).toEqual([
    ['Assigned', [asha.id]],
    ['Assigned', [asha.id]],
  ])
  expect(stored().minutes_type).toBe('Closed')
})

/**
 * Opens the minutes of the seeded meeting and expects a client that is already on the meetings
 * page. The rules have to be visible first, because `querySelectorAll` looks at the page at once
 * and doesn't wait for the tabs.
 */
async function openMinutes(client: Awaited<ReturnType<typeof openClient>>) {
  await client.see('Meeting Rules')
  // The menu has an entry of the same name.
  ;[...document.querySelectorAll<HTMLElement>('[role="tab"]')].at(-1)!.click()
  await (await client.beside('Closed')).click('Add Minutes Safety committee')
}

it.each([
  ['the first minute of a new meeting', [], /^Minutes \(ME\d+-1\)/],
  ['"Add minute" below saved minutes', undefined, /^Add minute$/],
])('opens with the focus on %s', async (_, minutes, name) => {
  const backend = createBackend()
  const rule = backend.row('minutes_tenant', { name: 'Safety committee' })
  const meeting = backend.row('meeting', { meeting_id: rule.id })
  // An empty array isn't nullish, so the first case really has no minutes, while undefined falls
  // back to the saved ones.
  backend.insert('meeting', { ...meeting, minutes: minutes ?? meeting.minutes })
  const client = await openClient('/meetings', { backend })
  await openMinutes(client)
  // For a field, the focused element has no text of its own, so the label around it is read. A
  // button outside a field is read directly.
  const focused = () =>
    document.activeElement!.closest('.v-input')?.querySelector('label') ?? document.activeElement!
  await expect.poll(() => focused().textContent).toMatch(name)
})

it('restores new minutes after a reload in the background, with the next free numbers', async () => {
  const client = await openClient('/meetings')
  const rule = client.backend.row('minutes_tenant', { name: 'Safety committee' })
  const held = client.backend.row('meeting', { meeting_id: rule.id })
  const { id, minutes } = held as unknown as Meeting
  await openMinutes(client)
  // Changes a saved item, unlike the next step, which adds one. Only the added item is expected to
  // come back after the reload.
  await client.fill(`Minutes (ME${id}-1)`, 'Changed')
  await client.click('Add minute')
  await client.fill(`Minutes (ME${id}-${minutes!.length + 1})`, 'Buy lamps')
  const restore = hidePage()
  // Takes the number that the unsaved item had. The seeded meeting has three items, so this one
  // becomes 4 and "Buy lamps" has to return as 5.
  const added = { ...minutes!.at(-1)!, id: minutes!.length + 1, minutes: 'Oil the doors' }
  await $tenant.put(`meeting/${id}`, { meetings: { minutes: [...minutes!, added] } })

  // The page is still hidden while the second client opens, which makes this a reload in the
  // background.
  const next = await openClient('/meetings', { backend: client.backend })
  restore()
  await openMinutes(next)
  await next.see('not saved yet')
  expect(await next.valueOf(`Minutes (ME${id}-1)`)).toBe(minutes![0]!.minutes)
  expect(await next.valueOf(`Minutes (ME${id}-${minutes!.length + 2})`)).toBe('Buy lamps')
})

// The address is a function because the id of the meeting is only known once the test has its
// backend.
it.each([
  ['an action that may already have a ticket', 'Action', 'POST', () => 'tapi/tickets'],
  ['minutes that the meeting already has', 'Discussion', 'PUT', (id: Id) => `tapi/meeting/${id}`],
])('does not restore %s', async (_, type, method, addressOf) => {
  const client = await openClient('/meetings')
  const rule = client.backend.row('minutes_tenant', { name: 'Safety committee' })
  const { id, minutes } = client.backend.row('meeting', { meeting_id: rule.id }) as unknown as Meeting
  const code = `ME${id}-${minutes!.length + 1}`
  await openMinutes(client)
  await client.click('Add minute')
  const added = await client.beside(code)
  await added.fill(`Minutes (${code})`, 'Buy lamps')
  await added.choose('Type', type)
  if (type === 'Action') await added.choose('Assigned to', 'Asha Rao')
  // The request is cut off, so the page can't know whether it took effect. Restoring the item
  // could then raise a second ticket or add the same minutes twice.
  client.cutOff(method, addressOf(id))
  await client.click('Save')
  await client.see('The minutes were not saved')

  const restore = hidePage()
  const next = await openClient('/meetings', { backend: client.backend })
  restore()
  await openMinutes(next)
  // Waits until the minutes are shown. The check for a missing text below doesn't wait, and would
  // pass too early on a page that is still loading.
  await next.see(`ME${id}-1`)
  expect(next.reads('not saved yet')).toBe(false)
})

it('merges the minutes that two people write, each item with its own number', async () => {
  const client = await openClient('/meetings')
  const rule = client.backend.row('minutes_tenant', { name: 'Safety committee' })
  const [held] = client.backend.rows('meeting').filter(({ meeting_id }) => meeting_id === rule.id)
  const { id, minutes } = held as unknown as Meeting
  await openMinutes(client)
  await client.fill(`Minutes (ME${id}-3)`, 'The next drill is held in May')
  await client.click('Add minute')
  const added = await client.beside(`ME${id}-4`)
  await added.fill(`Minutes (ME${id}-4)`, 'Clean the filters')
  await added.choose('Type', 'Action')
  await added.choose('Assigned to', 'Asha Rao')

  // In the meantime, a colleague saves the minutes.
  const [rail, helmets, drill] = minutes!
  // The colleague changes item 2, which the user left alone, and item 3, which the user also
  // changed, and adds an item under the number 4 that the user's new action has as well.
  const theirs = [
    rail!,
    { ...helmets!, minutes: 'Helmets for visitors' },
    { ...drill!, minutes: 'No drill' },
    { ...drill!, id: 4, meeting_code: `ME${id}-4`, minutes: 'A new ladder' },
  ]
  await $tenant.put(`meeting/${id}`, { meetings: { minutes: theirs } })
  await client.click('Save')
  // Only item 3 was changed on both sides, so it alone is named. Saving again confirms the user's
  // text for it.
  await client.see(`Someone else has changed ME${id}-3 in the meantime.`)
  await client.click('Save')
  await client.see('Assigned Sucessfully')

  const stored = client.backend.rows('meeting').find((row) => row.id === id) as unknown as Meeting
  // Item 2 keeps the colleague's text and item 3 the user's. The colleague's new item was stored
  // first and stays 4, so the user's action moves on to 5.
  expect(stored.minutes!.map(({ meeting_code, minutes: text }) => [meeting_code, text])).toEqual([
    [`ME${id}-1`, rail!.minutes],
    [`ME${id}-2`, 'Helmets for visitors'],
    [`ME${id}-3`, 'The next drill is held in May'],
    [`ME${id}-4`, 'A new ladder'],
    [`ME${id}-5`, 'Clean the filters'],
  ])
  const raised = client.backend
    .rows('tickets')
    .filter(({ description }) => description === 'Clean the filters')
  const asha = client.backend.row('users', { email: 'asha@acme.co' })
  // The nested array also proves that two clicks on "Save" raised a single ticket for the
  // renumbered action.
  expect(raised.map(({ person_incharge }) => person_incharge)).toEqual([[asha.id]])
})

it.each([
  ['is not available', false, 'You have already decided on this point. Choose again to change that.'],
  ['could not be loaded', true, 'Earlier decisions could not be loaded.'],
])('saves a decision, and keeps an earlier one if their list %s', async (_, withProposals, text) => {
  // Without proposals the list isn't available. In the other case it exists, but its request is
  // made to fail further down.
  const backend = createBackend({ withProposals })
  const { id: asha } = backend.row('users', { email: 'asha@acme.co' })
  const rule = backend.insert('minutes_tenant', { name: 'Shift change', entity_id: 1 })
  const point = (id: number) => ({
    id,
    meeting_code: `ME9-${id}`,
    minutes: 'Doors',
    minutes_type: 'Discussion',
  })
  const { id: meeting_id } = backend.insert('meeting', {
    meeting_id: rule.id,
    date: '2027-01-05',
    user_ids: [asha],
    entity_id: 1,
    active: true,
    discussion_points: [point(1), point(2)],
  })
  // An earlier rejection of the first point only. The second point has no decision yet, so the two
  // can be told apart after saving.
  const former = { meeting_id, meeting_code: 'ME9-1', dicussion_flag: 2, reject_by: asha, created_by: asha }
  backend.insert('meeting_discussion', { ...former, entity_id: 1 })

  const client = await openClient('/meetings', { backend })
  await client.see('Meeting Rules')
  ;[...document.querySelectorAll<HTMLElement>('[role="tab"]')].at(-1)!.click()
  if (withProposals) client.fail('GET', 'tapi/meeting_discussion')
  await client.click('Discussion Point Shift change')
  await client.see(text)
  // Nothing is chosen before this click. The second point is therefore stored as accepted, while
  // the first must keep its rejection.
  await client.click('Save')
  await client.see('Saved Sucessfully')
  const decided = backend.rows('meeting_discussion').filter((row) => row.meeting_id === meeting_id)
  expect(decided).toMatchObject([former, { meeting_code: 'ME9-2', accept_by: asha }])
})

it('does not guess what a user has decided on a point, and saves nothing until they choose again', async () => {
  const backend = createBackend({ withProposals: false })
  const { id: asha } = backend.row('users', { email: 'asha@acme.co' })
  // The stored row is a rejection, but the page is expected to say only that there is a decision,
  // not which one.
  const former = { meeting_id: 1, meeting_code: 'ME1-2', reject_by: asha, created_by: asha, entity_id: 1 }
  const { id } = backend.insert('meeting_discussion', former)

  const client = await openClient('/meetings', { backend })
  await client.see('Meeting Rules')
  ;[...document.querySelectorAll<HTMLElement>('[role="tab"]')].at(-1)!.click()
  await client.click('Discussion Point Safety committee')
  await client.see('You have already decided on this point.')
  // No option may be preselected, since saving it could silently reverse the earlier decision.
  expect(document.querySelectorAll('[type="radio"]:checked')).toHaveLength(0)
  expect(client.offers('Save')).toBe(false)
  await client.click('Accept')
  await client.click('Save')
  await client.see('Saved Sucessfully')
  // Looks up the row by its former id, so the new choice must have updated it. The rejection has
  // to be cleared, or the point would count as both accepted and rejected.
  expect(backend.row('meeting_discussion', { id })).toMatchObject({ accept_by: asha, reject_by: null })
})
