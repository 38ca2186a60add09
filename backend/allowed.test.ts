import { expect, test } from 'vitest'
import { createBackend } from './backend'
import { signIn } from './testing'

const backend = createBackend()
const users = {
  admin: await signIn('Administrator', 'acme', backend),
  manager: await signIn('Manager', 'acme', backend),
  office: await signIn('User', 'acme', backend),
  technician: await signIn('Technician', 'acme', backend),
}
type Who = keyof typeof users

/** What somebody asks, and whether it is allowed. Each line works on what the ones before it have left. */
const cases: [who: Who, call: string, body: unknown, allowed: boolean][] = [
  ['technician', 'PUT approval_process_multiple_update', { approval_process_bulk: [null] }, false],
]

test.each(cases)('%s: %s %j', async (who, call, body, allowed) => {
  const [method = '', address = ''] = call.split(' ')
  const { status } = await users[who](method, `/tapi/${address}`, body)
  // A refusal is no failure, nor a call that does not exist.
  expect(allowed ? [200] : [403, 422]).toContain(status)
})

test('a role that is taken out of use gives no rights any more', async () => {
  const { id } = backend.row('roles', { name: 'Technician' })
  const add = async () =>
    (await users.technician('POST', '/tapi/lift', { lift: { lift_code: 'L-1' } })).status
  const before = await add()
  await users.admin('PUT', `/tapi/roles/${id}/inactivate`)
  expect([before, await add()]).toEqual([200, 403])
  await users.admin('PUT', `/tapi/roles/${id}/activate`)
})

test('a changed password ends the other sessions', async () => {
  const [here, there] = [await signIn('User', 'acme', backend), await signIn('User', 'acme', backend)]
  const sent = { old_password: 'meera-works', password: 'meera-anew' }
  expect((await here('POST', '/api/sessions/change_password', sent)).body).toMatchObject({
    result: 'success',
  })
  expect([(await here('GET', '/tapi/region')).status, (await there('GET', '/tapi/region')).status]).toEqual([
    200, 401,
  ])
})
