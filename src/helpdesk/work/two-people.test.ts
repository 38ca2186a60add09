/*
 * Changes a ticket through $tenant while a page is open on it, as another person would, and then
 * lets the page send its own action. The page must either refuse and leave the other change in
 * place, or combine both changes. The requests recorded by the client show what was read and
 * whether the page wrote anything.
 */
import { expect, test } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { openClient } from '../../../test/client'

test.each([
  ['Hold', 10, 'admin', { ticket_status: 'Cancelled' }, 'This ticket has been cancelled in the meantime.'],
  [
    'Closed',
    10,
    'manager',
    { ticket_status: 'Cancelled' },
    'This ticket has been cancelled in the meantime.',
  ],
  [
    'Assign',
    4,
    'manager',
    { ticket_status: 'Assigned', assigned_to: [4] },
    'This ticket has been assigned in the meantime.',
  ],
  [
    'Confirm',
    6,
    'admin',
    { ticket_status: 'Closed', cust_status: 'Reject' },
    'This ticket has been closed in the meantime.',
  ],
] as const)(
  'rejects "%s" if others have changed the ticket in the meantime',
  async (action, id, as, change, message) => {
    const client = await openClient(`/ticket/view/${id}`, { as })
    const ticket = () => client.backend.row('tickets', { id })
    if (action !== 'Confirm') await client.click(action)
    // Comes after the page is open, so the page still holds the old ticket when it sends its
    // action.
    await $tenant.put(`tickets/${id}`, { ticket: change })
    // "Confirm" is sent by a single click without a form, so that click has to come after the
    // change.
    await client.click(action === 'Confirm' ? action : 'Submit')
    // Confirms that the ticket has no assignee.
    if (action === 'Assign') await client.click('Yes')
    await client.see(message)
    expect(ticket()).toMatchObject(change)
    // The one request is the change made above, so the rejected action has written nothing.
    expect(client.sent('PUT', `tapi/tickets/${id}`)).toHaveLength(1)
  },
)

test("checks the user's open work for changes by others, not the list of all their tickets", async () => {
  const client = await openClient('/ticket/view/10', { as: 'manager' })
  await client.click('Hold')
  await client.click('Submit')
  await client.see('Ticket Updated Successfully')
  // Opening the page and putting the ticket on hold read the open work once in total.
  expect(client.sent('GET', 'tapi/gettickets/getAssignedTickets')).toHaveLength(1)
  expect(client.sent('GET', 'tapi/gettickets/getAllTickets')).toEqual([])
})

test('keeps the files of two people, and closes a ticket whose last request had failed', async () => {
  const client = await openClient('/ticket/view/11', { as: 'manager' })
  const ticket = () => client.backend.row('tickets', { id: 11 })
  const vikram = client.backend.row('users', { email: 'vikram@acme.co' })
  const file = (name: string) => ({ file_name: name, content_binary: 'data:text/plain;base64,QQ==' })
  const parts = client.backend.rows('ticket_allocation').filter(({ ticket_id }) => ticket_id === 11)
  await $tenant.put('tickets/11', { ticket: { assigned_to: [vikram.id, parts[1]!.assigned_to] } })
  const [first, second] = parts
  const finished = { status: 'completed' }
  // Together with the next request, this leaves both parts completed while the ticket is still
  // unfinished, as after a failed last request. Closing must then finish the ticket although no
  // part is left to close.
  await $tenant.put(`ticket_allocation/${first!.id}`, {
    tickets_allocation: { ...finished, assigned_to: vikram.id },
  })
  await $tenant.put(`ticket_allocation/${second!.id}`, { tickets_allocation: finished })

  await client.goTo('/ticket')
  await client.goTo('/ticket/view/11')
  await client.see('Everyone has finished.')
  await client.click('Closed')
  await client.attach('Document Upload', new File(['B'], 'second.txt'))
  // Stored after the page was loaded, so the submit has to merge its file with the current list.
  // Writing just its own file would lose first.txt.
  await $tenant.put('tickets/11', { ticket: { closed_attach: [file('first.txt')] } })
  await client.click('Submit')
  await client.see('Ticket Closed Successfully')
  expect(ticket().ticket_status).toBe('Awaiting response')
  expect(ticket().closed_attach).toMatchObject([{ file_name: 'first.txt' }, { file_name: 'second.txt' }])
})
