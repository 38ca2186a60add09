/*
 * Tests the ticket routes through signed-in calls against a fresh backend for each test. `open`
 * prepares the backend and three users with different roles; a test then adds the rows it needs,
 * sends requests as one of them, and compares the answers or the stored rows. Several tests pair
 * an allowed request with a refused or empty one, to show where access ends.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

/**
 * All three users share one backend, so a change by one is visible to the others. The names follow
 * the order of `roles`, and `user` turns an email address into an id.
 */
async function open() {
  const backend = createBackend()
  const roles = ['User', 'Manager', 'Technician']
  const [meera, vikram, imran] = await Promise.all(roles.map((role) => signIn(role, 'acme', backend)))
  const user = (email: string) => backend.row('users', { email }).id
  return { backend, meera: meera!, vikram: vikram!, imran: imran!, user }
}

test('lets the person who raised a ticket assign its parts by ticket number', async () => {
  const { backend, meera, imran, user } = await open()
  const service_id = backend.row('service', { name: 'Forgotten password' }).id
  const ticket = { service_id, raised_by: user('meera@acme.co'), description: 'Locked out' }
  // The type states what the test relies on: creating a ticket returns both its number, used for
  // the part, and its id, used in the path of the change.
  const { tkt_id, id } = (await meera('POST', '/tapi/tickets', { ticket })).body.data as {
    tkt_id: string
    id: number
  }
  const assigned_to = user('imran@acme.co')
  await meera('PUT', `/tapi/tickets/${id}`, { ticket: { assigned_to: [assigned_to] } })
  // Leaves out `ticket_id` on purpose: the route has to find the ticket by its number.
  const part = { tickets_allocation: { ticket_no: tkt_id, assigned_to, entity: 1 } }
  expect((await meera('POST', '/tapi/ticket_allocation', part)).status).toBe(200)
  // Reads the part as the assignee, which shows that it reaches the person it was made for and not
  // just its sender.
  const { body } = await imran('GET', `/tapi/get_total/ticket_allocation?active=true&ticket_no=${tkt_id}`)
  expect(body.data).toMatchObject([{ ticket_no: tkt_id, assigned_to }])
})

test('lets an assignee end the reminders of everyone who works on a ticket', async () => {
  const { backend, imran, user } = await open()
  const ticket = backend.row('tickets', { tkt_id: 'TKT-1001' })
  const colleague = user('sunita@acme.co')
  // The reminder is for one colleague and was created by another, so the right to end it cannot
  // come from the reminder itself, only from work on the ticket.
  const reminder = { ticket_id: ticket.id, user_id: colleague, created_by: user('asha@acme.co') }
  const { id } = backend.insert('esclationtrigger', { ...reminder, active: true })
  const { body } = await imran('GET', `/tapi/esclationtriggerTicket/${colleague}/${ticket.id}`)
  expect(body.data).toMatchObject([{ id }])
  // Reading the reminder does not prove that it can be changed, so the change and its effect on
  // the stored row are checked separately.
  expect((await imran('PUT', `/tapi/esclationtrigger/${id}/inactivate`, {})).status).toBe(200)
  expect(backend.row('esclationtrigger', { id }).active).toBe(false)
})

test('shows questions about an unassigned ticket to the person who raised it', async () => {
  const { backend, meera, vikram, imran, user } = await open()
  const service_id = backend.row('service', { name: 'Broken light' }).id
  const ticket = { tkt_id: 'TKT-900', service_id, raised_by: user('meera@acme.co'), entity_id: 1 }
  // The ticket has a person in charge but no `assigned_to`, which makes it unassigned.
  backend.insert('tickets', { ...ticket, person_incharge: [user('vikram@acme.co')] })
  const raised_by = user('vikram@acme.co')
  // With `raised_to` empty, the question names no reader. Meera can see it only because she raised
  // the ticket.
  const ticket_discussion = { ticket_no: 'TKT-900', description: 'Which lamp?', raised_by, raised_to: [] }
  expect((await vikram('POST', '/tapi/ticket_discussion', { ticket_discussion })).status).toBe(200)
  const read = async (call: typeof meera) =>
    (await call('GET', '/tapi/ticket_discussion?ticket_no=TKT-900&entity_id=1')).body.data as unknown[]
  expect(await read(meera)).toMatchObject([{ description: 'Which lamp?' }])
  // Somebody who is not involved gets an empty list rather than an error.
  expect(await read(imran)).toEqual([])
})

test('lists the tickets of the person asked for, if the user may see their work', async () => {
  const { vikram, imran, user } = await open()
  // `status=status` stands for any status. A refused request has no data, so the result is
  // undefined, which keeps a refusal apart from an empty list.
  const seen = async (call: typeof vikram, person: string) => {
    const { body } = await call('GET', `/tapi/getTickets/filter?status=status&user_id=${person}&entity_id=1`)
    return (body.data as { tkt_id: string }[] | undefined)?.map(({ tkt_id }) => tkt_id)
  }
  const own = await seen(imran, String(user('imran@acme.co')))
  // Without this check the comparison below would also pass if both lists were empty.
  expect(own?.length).toBeGreaterThan(0)
  expect(await seen(vikram, String(user('imran@acme.co')))).toEqual(own)
  // Shows that the list follows `user_id`: the same caller gets other tickets for another person.
  expect(await seen(vikram, String(user('vikram@acme.co')))).not.toEqual(own)
  expect(await seen(imran, String(user('vikram@acme.co')))).toBeUndefined()
  // An empty `user_id` is refused and does not fall back to the signed-in user.
  expect(await seen(imran, '')).toBeUndefined()
})

test('counts 0 for people without unfinished tickets, and no parts of tickets that are done', async () => {
  const { backend, vikram } = await open()
  // The test adds no users for these ids, since the route counts parts for whatever ids it is
  // sent. The third one gets no parts at all.
  const [busy, free, newcomer] = [901, 902, 903]
  // The part has no status, so it is not completed, and whether it counts depends on the status of
  // its ticket alone.
  const part = (assigned_to: number, ticket_status: string) => {
    const { id: ticket_id } = backend.insert('tickets', { ticket_status, entity_id: 1 })
    backend.insert('ticket_allocation', { ticket_id, assigned_to, active: true, entity_id: 1 })
  }
  part(busy, 'Assigned')
  // Gives one person a part in each kind of ticket that needs no more work; counting any of them
  // would make the expected 0 fail.
  for (const status of ['Awaiting response', 'Closed', 'Cancelled']) part(free, status)
  // Repeats the key for each candidate, as in `assigned_to[]=901&assigned_to[]=902`, and the route
  // reads them as one list.
  const asked = [busy, free, newcomer].map((id) => `assigned_to[]=${id}`).join('&')
  const { body } = await vikram('GET', `/tapi/least_person_intckt?${asked}`)
  // The answer keeps the order of the request and has an entry for people without parts, so a
  // caller can pick the lowest count directly.
  expect(body.data).toEqual([
    { assigned_to: busy, count: 1 },
    { assigned_to: free, count: 0 },
    { assigned_to: newcomer, count: 0 },
  ])
})
