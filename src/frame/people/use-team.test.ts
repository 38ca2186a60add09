import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'

test.each([
  ['/visits/landing', 'People', ''],
  ['/showlist_all_report', 'Users', 'Service'],
  ['/task_score_report', 'Users', ''],
])('%s finds the work of whoever has left the team', async (page, people, department) => {
  const backend = createBackend()
  const administrator = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('users', { name: 'Imran Sheikh' })
  expect((await administrator('PUT', `/tapi/users/${id}/false/false/inactivate`, {})).status).toBe(200)
  const client = await openClient(page, { backend, as: 'manager' })
  if (department) await client.choose('Department', department)
  await client.choose(people, 'Imran Sheikh (has left)')
})
