/*
 * Checks the ticket page at two levels. Plain function calls cover copy numbers, the right to
 * close a ticket and the selection of messages, while the later tests open the page on a test
 * backend and act through its buttons and fields. A failure is armed with `client.fail` right
 * before the click that should run into it. Results are read from the page, from the requests it
 * sent, or from the backend itself, which shows what was really saved.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { until } from '../../../test/person'
import { showClosedBtn } from '../card/may-close'
import type { Allocation } from '../tickets/ticket'
import { conversation, unread, type Message } from './conversations'
import { copyNumber } from './copy-number'

// A single capital letter as the third section counts up, so A becomes B, but Z has no successor
// and gets a further "-A". Other third sections, such as "x", "AB" or nothing, are replaced by
// "A". In "A-B-C-D" the final letter is the fourth section, so it stays and "-A" is appended.
test.each([
  ['ABC-15', 'ABC-15-A'],
  ['ABC-15-A', 'ABC-15-B'],
  ['ABC-15-Y', 'ABC-15-Z'],
  ['ABC-15-Z', 'ABC-15-Z-A'],
  ['ABC-15-x', 'ABC-15-A'],
  ['ABC-15-AB', 'ABC-15-A'],
  ['ABC-15-', 'ABC-15-A'],
  ['15', '15-A'],
  ['A-B-C-D', 'A-B-C-D-A'],
])('continues %s as %s', (number, copy) => expect(copyNumber(number)).toBe(copy))

// The third argument is the assignee whose turn it is, the last one the user. The user's ID is
// text here while the rows hold numbers, so the comparison has to bridge both.
test('lets a user finish a part in turn, and only once', () => {
  const row = { assigned_to: 7, assigned_status: 1, sequence_status: true } as Allocation
  const ticket = { ticket_status: 'In progress' } as const
  const plain = { ...row, sequence_status: false }
  expect(showClosedBtn(ticket, [], undefined, '7')).toBe(true)
  expect(showClosedBtn(ticket, [row], 8, '7')).toBe(false)
  expect(showClosedBtn(ticket, [row], 7, '7')).toBe(true)
  // Without a fixed order, the turn of user 8 does not hold back user 7.
  expect(showClosedBtn(ticket, [plain], 8, '7')).toBe(true)
  const finished: Allocation = { ...plain, status: 'completed' }
  // This rule needs every part completed. One of two is, so user 7 has nothing left to do but wait
  // for user 8.
  expect(showClosedBtn(ticket, [finished, { ...plain, assigned_to: 8 }], 8, '7')).toBe(false)
  expect(showClosedBtn(ticket, [finished], undefined, '7'), 'no one is left to wait for').toBe(true)
  expect(showClosedBtn({ ticket_status: 'Hold' }, [{ ...plain, status: 'completed' }], 8, '7')).toBe(true)
})

test('shows what two people wrote to each other, including messages from before the assignment', () => {
  const message = (id: number, raised_by: number, raised_to: number[], read_by: number[] = []): Message => ({
    id,
    raised_by,
    raised_to,
    read_by,
    description: '',
    raised_date: `2026-01-0${id} 10:00:00`,
  })
  // The messages are out of order on purpose: the conversation has to come back sorted. The ID
  // doubles as the day of the date, so both orders agree as long as IDs have one digit.
  const messages = [message(4, 1, [2, 3]), message(1, 1, []), message(2, 2, [1]), message(3, 3, [2])]
  const ids = (found: Message[]) => found.map(({ id }) => id)
  // Message 1 has no recipient and still belongs here, because one of the two wrote it. Between
  // users 3 and 2 it is left out, as neither of them did.
  expect(ids(conversation(messages, 1, 2))).toEqual([1, 2, 4])
  expect(ids(conversation(messages, 3, 2))).toEqual([3])
  // The reader comes first, then the writer. Message 2 is the reader's own, so it does not count
  // as unread.
  expect(ids(unread(messages, 2, 1))).toEqual([1, 4])
  expect(ids(unread([message(1, 1, [], [2]), message(4, 1, [2])], 2, 1))).toEqual([4])
})

/** Opens ticket 1 as its raiser, after the work on it has been finished. */
async function finishedTicket() {
  // Both sessions share this backend, so the administrator's change is in place before the
  // raiser's page loads the ticket.
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  await admin('PUT', '/tapi/tickets/1', { ticket: { ticket_status: 'Awaiting response' } })
  const client = await openClient('/ticket/view/1?name=/show_list', { as: 'user', backend })
  await client.see('Rating Service')
  return { client, admin }
}

test('continues a rejected ticket under a new number, and creates the copy only once', async () => {
  const { client, admin } = await finishedTicket()
  // The rejection has to be saved before the copy is created. If this request fails, no POST may
  // follow, or the ticket would continue under a new number while the old one is still open.
  client.fail('PUT', 'tapi/tickets/1')
  await client.click('Reject')
  const dialog = await client.beside('Reject the result')
  await dialog.fill('Reason', 'Still dark')
  await dialog.click('Reject')
  await client.see('Not saved')
  expect(client.sent('POST', 'tapi/tickets')).toHaveLength(0)

  // The second attempt saves the rejection and fails at the copy. "Try again" then has to resume
  // there.
  client.fail('POST', 'tapi/tickets', 422)
  await dialog.click('Reject')
  await client.see('its copy TKT-1001-A was not created')
  await client.click('Try again')
  await client.see('TKT-1001 was rejected and continues as TKT-1001-A')

  await client.click('TKT-1001-A')
  await client.see('Ticket Assigned')
  await client.see('TKT-1001 was rejected: Still dark')

  const { body } = await admin('GET', '/tapi/tickets?active=true')
  const copies = (body.data as { tkt_id: string; forward_flag: string }[]).filter(
    ({ tkt_id }) => tkt_id === 'TKT-1001-A',
  )
  // Two POST requests for the ticket were sent, but the refused one left nothing behind.
  expect(copies).toHaveLength(1)
  expect(client.sent('POST', 'tapi/ticket_allocation')).toHaveLength(1)
})

test('starts a ticket again for everyone, and restores a part that could not be started again', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  const partsOf = async () => {
    const { body } = await admin('GET', '/tapi/get_total/ticket_allocation?active=true&ticket_no=TKT-1003')
    return (body.data as Allocation[]).map(({ id, status }) => ({ id, status: status ?? null }))
  }
  const before = await partsOf()
  // Completing the parts first makes a restored part recognizable: it is completed again, whereas
  // a part that was started again is not.
  for (const { id } of before)
    await admin('PUT', `/tapi/ticket_allocation/${id}`, { tickets_allocation: { status: 'completed' } })

  const client = await openClient('/ticket/view/3', { as: 'admin', backend })
  // One failure is armed, so the first part is refused and the second goes through.
  client.fail('POST', 'tapi/ticket_allocation', 422)
  await client.click('Start again')
  await client.see('has to do their part again')
  await client.click('Yes')
  await client.see('1 of 2 parts could not be started again and stay as they were')

  const after = await partsOf()
  expect(after).toHaveLength(2)
  // The ID shows that the old row itself was restored, not replaced by a new one with the same
  // status.
  expect(after.filter(({ status }) => status === 'completed')).toEqual([
    { id: before[0]!.id, status: 'completed' },
  ])
})

test('keeps the draft to one person while the user writes to another', async () => {
  const client = await openClient('/ticket/view/1', { as: 'manager' })
  await client.click('Meera Iyer')
  await client.fill('Message', 'For Meera')
  await client.click('Rajesh Kumar')
  // The field empties on switching, but the text for Meera is kept and reappears below, even after
  // a message to Rajesh was sent.
  expect(await client.valueOf('Message')).toBe('')
  await client.fill('Message', 'For Rajesh')
  await client.click('Send')
  await client.see('For Rajesh')
  expect(await client.valueOf('Message')).toBe('')
  await client.click('Meera Iyer')
  expect(await client.valueOf('Message')).toBe('For Meera')
  expect(client.sent('POST', 'tapi/ticket_discussion')).toHaveLength(1)
})

test.each([
  ['pressing the name', (client: Awaited<ReturnType<typeof openClient>>) => client.click('Meera Iyer')],
  ['coming back to the page', () => document.dispatchEvent(new Event('visibilitychange'))],
])('loads new messages after %s', async (_, look) => {
  const client = await openClient('/ticket/view/1', { as: 'manager' })
  await client.click('Meera Iyer')
  await client.see('yet to start the conversation')
  const idOf = (email: string) => client.backend.row('users', { email }).id
  const message = { raised_by: idOf('meera@acme.co'), raised_to: [idOf('vikram@acme.co')], entity_id: 1 }
  // The row goes straight into the backend while the conversation is open, so the page can't show
  // it before it loads the messages again.
  const { id } = client.backend.insert('ticket_discussion', {
    ...message,
    ticket_no: 'TKT-1001',
    description: 'It flickers again',
    raised_date: '2026-12-24 10:00:00',
  })
  await look(client)
  await client.see('It flickers again')
  // Marking the message as read is a separate write that may finish after the text appears, hence
  // the wait.
  await until(
    () => client.backend.row('ticket_discussion', { id }).read_by !== undefined,
    'the message to count as read',
  )
})
