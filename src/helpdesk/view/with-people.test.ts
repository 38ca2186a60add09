/*
 * Checks who counts as in charge of a ticket and who as its assignee when the ticket itself does
 * not say so, above all for tickets from meetings. Some tests call `withPeople` directly with a
 * bare ticket from `listed`; others open the ticket page and look at the actions it offers. The
 * direct calls come after `openClient`, since `withPeople` sends requests and reads the session.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import type { ReadTicket } from '../tickets/ticket'
import { ticketFacts } from '../tickets/ticket-facts'
import { withPeople } from './with-people'

/** Returns a ticket from a meeting as the list of all tickets contains it. */
const listed = (more: Partial<ReadTicket>) =>
  ({ tkt_id: 'TKT-20', raised_by: 3, service: 'Minutes Of Meeting', ...more }) as ReadTicket

test('lets the person in charge of a meeting action change it, not those in charge of the service', async () => {
  const backend = createBackend({ withProposals: false })
  const manager = await openClient('/ticket/view/12', { as: 'manager', backend })
  await manager.click('Hold')
  await manager.click('Submit')
  await manager.see('Ticket Updated Successfully')
  // The hold is recorded under user 2, the manager who pressed the button.
  expect(backend.row('tickets', { id: 12 })).toMatchObject({ ticket_status: 'Hold', hold_by: 2 })
  await manager.click('Reopen')
  await manager.click('Submit')
  await manager.see('Reassign')

  const admin = await openClient('/ticket/view/12', { backend })
  // Waiting for "Hold" makes sure that the actions are on the page. Checked earlier, a missing
  // "Reassign" would prove nothing.
  await admin.see('Hold')
  expect(admin.offers('Reassign')).toBe(false)
})

test('finds out from the minutes who is in charge of a meeting action', async () => {
  const client = await openClient('/meetings')
  // Each group covers one case: nobody named, the same text on two days with different people, and
  // the same people twice in a different order.
  const minutes = [
    { minutes: 'Order lamps', date: '2027-01-05', person_inchargeList: [] },
    { minutes: 'Paint the gate', date: '2027-01-05', person_inchargeList: [2, 4] },
    { minutes: 'Paint the gate', date: '2027-01-12', person_inchargeList: [4] },
    { minutes: 'Oil the doors', date: '2027-01-05', person_inchargeList: [2, 4] },
    { minutes: 'Oil the doors', date: '2027-01-05', person_inchargeList: [4, 2] },
  ].map((minute, id) => ({ ...minute, id, minutes_type: 'Action', edit_flag: false }))
  client.backend.insert('meeting', { user_ids: [1], entity_id: 1, minutes })

  const inCharge = async (description: string, raised_date: string, tkt_id = 'TKT-20') =>
    (await withPeople(listed({ description, raised_date, tkt_id }))).person_incharge
  // With an empty list, the raiser, user 3, takes the place of the persons in charge.
  expect(await inCharge('Order lamps', '2027-01-05'), 'the raiser').toEqual([3])
  // The date picks the third row, [4]. A week later no row matches, so the result is empty rather
  // than a guess.
  expect(await inCharge('Paint the gate', '2027-01-12')).toEqual([4])
  expect(await inCharge('Paint the gate', '2027-01-19'), 'another action').toEqual([])
  // Both rows match, and sorting turns [4, 2] into [2, 4], so they agree.
  expect(await inCharge('Oil the doors', '2027-01-05'), 'the same people twice').toEqual([2, 4])
  // A copy carries the date of the rejection, so the text alone has to match. That works while the
  // rows agree; for the gate, [2, 4] and [4] differ and nobody is returned.
  expect(await inCharge('Oil the doors', '2027-02-01', 'TKT-20-A'), 'the copy').toEqual([2, 4])
  expect(await inCharge('Paint the gate', '2027-02-01', 'TKT-20-A'), 'different people').toEqual([])
})

test.each([
  [
    'keeps the assignees of a ticket that was assigned automatically',
    'TKT-2001',
    'and stays with its assignees',
  ],
  ['lets the copy of such a ticket be reassigned', 'TKT-2001-A', 'Do you want to reassign the ticket ?'],
])('%s', async (_, tkt_id, answer) => {
  const backend = createBackend({ withProposals: false })
  const { id: service_id, person_incharge } = backend.row('service', { name: 'Forgotten password' })
  const vikram = backend.row('users', { email: 'vikram@acme.co' }).id
  const ticket = { tkt_id, service_id, person_incharge, raised_by: vikram, raised_date: '2026-12-01' }
  const { id } = backend.insert('tickets', { ...ticket, ticket_status: 'Assigned', assigned_to: [vikram] })
  // The part has no `assigned_status`, which is the mark of an automatic assignment. The third
  // section of "TKT-2001-A" makes that ticket a copy, which overrides the mark.
  backend.insert('ticket_allocation', { ticket_no: tkt_id, ticket_id: id, assigned_to: vikram })
  const client = await openClient(`/ticket/view/${id}`, { as: 'user', backend })
  await client.click('Reassign')
  await client.see(answer)
})

test('knows the assignees of a meeting action by name, even if they have left', async () => {
  const backend = createBackend({ withProposals: false })
  const admin = await signIn('Administrator', 'acme', backend)
  const { id: imran } = backend.row('users', { email: 'imran@acme.co' })
  // Imran is no longer among the active users, so his name can be resolved only by the second
  // request, for those who have left.
  await admin('PUT', `/tapi/users/${imran}/false/false/inactivate`, {})
  const client = await openClient('/ticket/view/12', { as: 'manager', backend })
  await client.see('Imran Sheikh')
  await client.see('Reassign')
  expect(client.offers('Closed')).toBe(false)

  const named = (...assignedto_list: string[]) => withPeople(listed({ assignedto_list }))
  // The IDs follow the order of the names, although Imran's comes from the later request.
  expect((await named('Imran Sheikh', 'Asha Rao')).assigned_to).toEqual([imran, 1])
  const unknown = await named('Someone else')
  // An unknown name yields no ID, but the page still shows the name.
  expect(unknown.assigned_to).toEqual([])
  expect(ticketFacts(unknown, 'page')).toContainEqual({ label: 'Assigned To', text: 'Someone else' })
})
