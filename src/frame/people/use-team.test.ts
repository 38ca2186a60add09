/*
 * Runs real pages against a test backend to check whose records and names a manager's team covers.
 * The tests look at people who have left, at people returned as both active and former, and at
 * teams too large for one address. Each prepares its backend first and then opens the page as the
 * manager.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient, type Client } from '../../../test/client'

test.each([
  ['/visits/landing', 'People', ''],
  ['/showlist_all_report', 'Users', 'Service'],
  ['/task_score_report', 'Users', ''],
])('%s also offers people of the team who have left', async (page, people, department) => {
  // The administrator and the page must share this backend, or the page would not see that the
  // person has left.
  const backend = createBackend()
  const administrator = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('users', { name: 'Imran Sheikh' })
  expect((await administrator('PUT', `/tapi/users/${id}/false/false/inactivate`, {})).status).toBe(200)
  const client = await openClient(page, { backend, as: 'manager' })
  if (department) await client.choose('Department', department)
  await client.choose(people, 'Imran Sheikh (has left)')
})

test('counts people as active if the server returns them as active and as former', async () => {
  const backend = createBackend()
  const { handle } = backend
  // Turns the request for former users into a second one for active users, so both lists hold the
  // same people.
  const both: typeof handle = (request) =>
    handle({ ...request, url: request.url.replace(/(\/users\?.*)active=false/, '$1active=true') })
  const client = await openClient('/visits/landing', { backend: { ...backend, handle: both }, as: 'manager' })
  await client.choose('People', 'Imran Sheikh')
  expect(client.reads('Imran Sheikh (has left)')).toBe(false)
})

/**
 * Opens a page for a manager of 700 people, of whom only the last one has records. The server rejects
 * addresses of more than 8 kB.
 */
async function openForMany(page: string) {
  const backend = createBackend()
  const { id: reporting_to_id } = backend.row('users', { name: 'Vikram Nair' })
  for (let place = 1; place <= 700; place++)
    backend.insert('users', { name: `Person ${place}`, reporting_to_id, entity_id: 1, active: true })
  // Records belong only to the last person, so a page that asks for just the first part of the
  // team would show none of them.
  const { id } = backend.row('users', { name: 'Person 700' })
  const like = (table: string, changes: object) =>
    backend.insert(table, { ...backend.rows(table)[0], id: undefined, ...changes })
  like('chcklistmasters', { name: 'Stock count', created_by: id })
  like('assigned_tasks', { users_id: id })
  like('walkins', { name: 'Zoya Ali', created_by: id })

  // Answers long addresses with status 414 before they reach the backend, so a page passes only if
  // it splits the ids or sends them another way.
  const handle: typeof backend.handle = async (request) =>
    request.url.length > 8000 ? { status: 414, headers: {}, body: '' } : backend.handle(request)
  return openClient(page, { backend: { ...backend, handle }, as: 'manager' })
}

test.each<[string, (client: Client) => Promise<unknown>]>([
  ['/MainChecklist', (client) => client.see('Stock count')],
  ['/walkin/landing', (client) => client.see('Zoya Ali')],
  ['/building/add', (client) => client.choose('Customer', 'C-1003-Pink Plaza')],
  [
    '/showlist_all_report',
    async (client) => {
      // The search has to leave exactly one row, both before and after the switch to "People".
      await client.fill('Search', 'Person 700')
      await client.see('Showing 1 to 1 of 1')
      await client.click('People')
      await client.fill('Search', 'Person 700')
      await client.see('Showing 1 to 1 of 1')
    },
  ],
])('%s works for a team whose ids do not fit into one address', async (page, look) => {
  await look(await openForMany(page))
})
