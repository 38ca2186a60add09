/*
 * Sends requests to an in-process back end and checks who can sign in, what each role may read or
 * change, and how uploaded files are served. Tests that compare users pass one back end to signIn
 * several times, so that they all work on the same data. Responses show what a client sees, while
 * backend.rows reads the stored rows directly and so proves what a request did or did not save.
 * Time-dependent tests replace the clock through the now option.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { describe, expect, test } from 'vitest'
import { createBackend, type Row } from './backend'
import { openFile } from './engine/file'
import { Store } from './engine/store'
import { caller, signIn } from './testing'

describe('signing in', () => {
  // Every row overrides a single field of a valid login, so a failure has only that one cause. The
  // first row succeeds with cmp_ACME, which shows that the case of the tenant does not matter.
  test.each([
    ['the right password', { prefix: 'cmp_ACME' }, 'success'],
    ['another password', { password: 'wrong' }, 'failure'],
    ['another tenant', { prefix: 'cmp_orchid' }, 'failure'],
    ['a tenant that does not exist', { prefix: 'cmp_../acme' }, 'failure'],
  ])('needs the right password and tenant: %s', async (_, changes, result) => {
    // The changes are spread last, so that they win over the valid values before them.
    const user = { email: 'asha@acme.co', password: 'asha-works', prefix: 'cmp_acme', ...changes }
    expect((await caller(createBackend())('POST', '/api/sessions/login', user)).body.result).toBe(result)
  })

  test('never sends a password back', async () => {
    const call = await signIn('Administrator')
    for (const address of ['users', 'users/1', 'get_features_by_role/1', 'getUser_by_pagination?page=1']) {
      const { body } = await call('GET', `/tapi/${address}`)
      // The id has to be there first: an error or an empty list would also contain no password and
      // pass the next check without proving anything.
      expect(JSON.stringify(body)).toContain('"id":1')
      expect(JSON.stringify(body)).not.toMatch(/"password"/)
    }
  })

  // Signing in still works for such a tenant. Only the entity list is empty, and reading a table
  // is refused.
  test('an inactive tenant has no entities, and shows no data', async () => {
    const call = await signIn('Administrator', 'dormant')
    const [user] = (await call('GET', '/tapi/get_features_by_role/1')).body.data as Row[]
    expect(user?.entity_list).toEqual([])
    expect((await call('GET', '/tapi/region')).status).toBe(403)
  })

  test('the code from the email resets a forgotten password once', async () => {
    const backend = createBackend()
    const send = caller(backend)
    const account = { email: 'meera@acme.co', prefix: 'cmp_acme' }
    // An address without an account must get the same answer as a known one, so that the form does
    // not reveal who has an account. The single mail below belongs to the known address.
    const unknown = await send('POST', '/api/sessions/forgot_password', {
      ...account,
      email: 'nobody@acme.co',
    })
    const known = await send('POST', '/api/sessions/forgot_password', account)
    expect(known.body).toEqual(unknown.body)
    expect(backend.rows('mails')).toHaveLength(1)

    const { code } = backend.rows('mails')[0]?.parameters as { code: string }
    const reset = (sent: string) =>
      send('POST', '/api/sessions/reset_password', { ...account, code: sent, password: 'meera-anew' })
    // Picks a code that is certainly wrong: 000000, or 111111 if the real code happens to be
    // 000000. The real code has to survive this one failed attempt.
    expect((await reset(code === '000000' ? '111111' : '000000')).body.result).toBe('failure')
    expect((await reset(code)).body.result).toBe('success')
    // The code that has just worked is refused the second time, because a reset uses it up.
    expect((await reset(code)).body.result).toBe('failure')
    const answer = await send('POST', '/api/sessions/login', { ...account, password: 'meera-anew' })
    expect(answer.body.result).toBe('success')
  })
})

test('asking for new one-time codes does not allow more guesses', async () => {
  // The back end gets a function that reads this variable, so assigning a later time moves its
  // clock without waiting.
  let now = new Date(2026, 2, 2, 9)
  const backend = createBackend({ now: () => now })
  const send = caller(backend)
  const account = { email: 'meera@acme.co', prefix: 'acme' }
  const ask = () => send('POST', '/api/sessions/forgot_password', account)
  const reset = async () => {
    // Takes the code from the newest mail, so a failure below is not due to a wrong code.
    const { code } = backend.rows('mails').at(-1)?.parameters as { code: string }
    const sent = { ...account, code, password: 'meera-anew' }
    return (await send('POST', '/api/sessions/reset_password', sent)).body.result
  }
  // Asks for a new code before each wrong guess. If every new code started a fresh count, guessing
  // could go on without end.
  for (let guess = 0; guess < 5; guess++) {
    await ask()
    await send('POST', '/api/sessions/reset_password', { ...account, code: 'guess', password: 'mine-now' })
  }
  await ask()
  // The sixth request sends no mail, so the count stays at 5. The code from the fifth mail is then
  // refused although it is correct.
  expect(backend.rows('mails')).toHaveLength(5)
  expect(await reset()).toBe('failure')

  // Sixteen minutes later, a new code is sent and accepted again, so the account is not locked for
  // good.
  now = new Date(2026, 2, 2, 9, 16)
  await ask()
  expect(await reset()).toBe('success')
})

describe('access control', () => {
  test.each([
    ['no token', undefined, 'GET', '/tapi/region', 401],
    ['a made-up token', 'made-up', 'GET', '/tapi/region', 401],
  ])('rejects a request with %s', async (_, token, method, address, status) => {
    expect((await caller(createBackend(), token)(method, address)).status).toBe(status)
  })

  // A 403 stands for something the role may not do, a 404 for an address that is not offered at
  // all. The name "constructor" is in the list because plain objects inherit it, so a careless
  // lookup by name would find something. The rows with entity_id 99 expect the 403 that
  // checkFields in write.ts gives for an entity outside the user's own.
  test.each([
    ['User', 'PUT', '/tapi/region/1', { region: { name: 'Mine' } }, 403],
    ['User', 'PUT', '/tapi/modules_role_right/3', { modules: [], screens: [] }, 403],
    ['User', 'GET', '/tapi/mails', undefined, 403],
    ['Administrator', 'GET', '/tapi/common_users', undefined, 403],
    ['Administrator', 'POST', '/api/product', { product: { name: 'Mine' } }, 403],
    ['Administrator', 'GET', '/tapi/sessions', undefined, 404],
    ['Administrator', 'GET', '/tapi/no_such_table', undefined, 404],
    ['Administrator', 'GET', '/tapi/constructor', undefined, 404],
    ['Administrator', 'PUT', '/tapi/region/1', { region: { entity_id: 99 } }, 403],
    ['Administrator', 'PUT', '/tapi/region/1/inactivate', { region: { entity_id: 99 } }, 403],
    ['Administrator', 'GET', '/tapi/validate_common_users/owner@mirovane.co', undefined, 403],
    ['Administrator', 'PATCH', '/tapi/roles/1', { roles: { name: 'Nobody' } }, 422],
    ['Administrator', 'POST', '/tapi/roles_upload', { roles: [{ id: 1, active: false }] }, 404],
    ['Administrator', 'POST', '/tapi/approval_process', { approved_status: 'Approved' }, 404],
    ['User', 'POST', '/tapi/region_upload', { region: [{ name: 'Mine' }] }, 403],
    ['User', 'POST', '/tapi/mails', { mails: { kind: 'new_user', to: ['asha@acme.co'] } }, 404],
    ['Technician', 'POST', '/tapi/incentives', { incentive: { employee_id: 4, annual_ctc: 9 } }, 403],
    ['User', 'POST', '/analytics/api/analytics_users_delete', { email: 'asha@acme.co' }, 403],
    ['User', 'PUT', '/tapi/cancel_tkt_detail/1', { cancel_tkt_detail: { status: 'Cancel' } }, 403],
    ['Technician', 'DELETE', '/tapi/delete_ticket_definition_bulk/1', undefined, 403],
  ])('%s: %s %s', async (role, method, address, body, status) => {
    const call = await signIn(role)
    expect((await call(method, address, body)).status).toBe(status)
  })

  test('a set keeps its rows if the user has no right to change them', async () => {
    const backend = createBackend()
    // Reads the stored rows anew on each call, so the same function shows the set before and after
    // a request.
    const set = () => backend.rows('hsn_tax').filter(({ hs_code_id }) => hs_code_id === 1)
    const [kept, ...others] = set()
    // The set needs at least two rows. With only one, sending it back would change nothing and the
    // test would prove nothing.
    expect(others).not.toEqual([])
    const send = async (role: string) => {
      const call = await signIn(role, 'acme', backend)
      return call('POST', '/tapi/hsn_tax_dtl_multiple_insert', { hsn_tax: [kept], hs_code_id: 1 })
    }
    expect((await send('Technician')).status).toBe(403)
    // The refused request must leave even the rows that it did not send, so rights have to be
    // checked before anything is removed.
    expect(set()).toEqual([kept, ...others])
    expect((await send('Administrator')).status).toBe(200)
    expect(set()).toHaveLength(1)
  })

  test('only the user of a device can change it', async () => {
    const backend = createBackend()
    const [meera, imran] = [
      await signIn('User', 'acme', backend),
      await signIn('Technician', 'acme', backend),
    ]
    // The body claims user 1, but the row is expected under user 3 at the end. The signed-in user
    // decides who holds the device, not the body.
    const { body } = await meera('POST', '/tapi/notification_token', {
      notification_token: { device_token: 'phone', user_id: 1 },
    })
    const { id } = body.data as Row
    expect((await imran('PUT', `/tapi/update_users_device/${id}`)).status).toBe(403)
    expect((await meera('PUT', `/tapi/update_users_device/${id}`)).status).toBe(200)
    expect(backend.rows('notification_token')).toMatchObject([{ device_token: 'phone', user_id: 3 }])
  })

  test("tenants cannot see each other's data", async () => {
    const backend = createBackend()
    const orchid = await signIn('Administrator', 'orchid', backend)
    const regions = (await orchid('GET', '/tapi/region')).body.data as Row[]
    expect(regions.map(({ name }) => name)).toEqual(['East', 'West'])
    // The answer is 404 rather than 403, so it does not hint at whether another tenant has such a
    // record.
    expect((await orchid('GET', '/tapi/region/9')).status).toBe(404)
    const clients = (await orchid('GET', '/api/clients')).body.data as Row[]
    expect(clients.map(({ sub_domain }) => sub_domain)).toEqual(['orchid'])
  })

  test('a body can neither set the author nor change the prototype of objects', async () => {
    const backend = createBackend()
    const call = await signIn('Manager', 'acme', backend)
    await backend.handle({ method: 'GET', url: '/', headers: {} })
    // The body is parsed from text because JSON.parse creates a real property named __proto__. In
    // an object literal, the same key would set the prototype and never be sent.
    const body = JSON.parse(
      '{"region":{"name":"Odd","created_by":1,"__proto__":{"polluted":true},"constructor":1}}',
    )
    await call('POST', '/tapi/region', body)
    // The sent created_by of 1 is ignored and the signed-in manager, user 2, is stored. The name
    // shows that the rest of the record was still saved.
    expect(backend.rows('region').at(-1)).toMatchObject({ name: 'Odd', created_by: 2 })
    // A new empty object would inherit this property if Object.prototype had been changed.
    expect(({} as Record<string, unknown>).polluted).toBeUndefined()
  })
})

describe('files', () => {
  // Builds the multipart body by hand. The boundary in the header must match the --edge lines, and
  // the part always claims to be text/html, whatever its name or content.
  const upload = async (name: string, content: Buffer) => {
    const backend = createBackend()
    const user = { email: 'asha@acme.co', password: 'asha-works', prefix: 'acme' }
    const { body } = await caller(backend)('POST', '/api/sessions/login', user)
    const form = [
      '--edge\r\nContent-Disposition: form-data; name="imageupload"; filename="',
      `${name}"\r\nContent-Type: text/html\r\n\r\n`,
    ].join('')
    const { status } = await backend.handle({
      method: 'POST',
      url: '/api/image_upload_base_object',
      headers: {
        'content-type': 'multipart/form-data; boundary=edge',
        authorization: `Bearer ${body.token}`,
      },
      body: Buffer.concat([Buffer.from(form), content, Buffer.from('\r\n--edge--\r\n')]),
    })
    return { backend, status }
  }
  // Contains bytes such as 255 that are not valid UTF-8, so any conversion to text on the way
  // would change the picture.
  const picture = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0, 255])

  test('are served unchanged and without a session', async () => {
    // The folders in the sent name are dropped: the file is found under its last part alone.
    const { backend } = await upload('../../plan of cabin.png', picture)
    for (const url of [
      '/uploads/plan%20of%20cabin.png',
      '/compliance/uploads/original_plan%20of%20cabin.png',
    ]) {
      const answer = await backend.handle({ method: 'GET', url, headers: {} })
      expect(answer.headers['Content-Type']).toBe('image/png')
      expect(Buffer.from(answer.body).equals(picture)).toBe(true)
    }
  })

  test('are not mixed up with those of another tenant', async () => {
    const { backend } = await upload('plan.png', picture)
    // Without a session, the host in the Referer header tells which tenant's files are meant.
    const status = async (referer: string) =>
      (await backend.handle({ method: 'GET', url: '/uploads/plan.png', headers: { referer } })).status
    expect(await status('http://acme.localhost/lifts')).toBe(200)
    expect(await status('http://orchid.localhost/lifts')).toBe(404)
  })

  test('are never served as HTML, and must be pictures if their names say so', async () => {
    const { backend } = await upload('page.html', Buffer.from('<script>1</script>'))
    const answer = await backend.handle({ method: 'GET', url: '/uploads/page.html', headers: {} })
    // A browser does not render this type as a page, so a script in an uploaded file does not run.
    expect(answer.headers['Content-Type']).toBe('application/octet-stream')
    expect((await upload('fake.png', Buffer.from('<script>'))).status).toBe(422)
    // Nothing usable as a file name is left of two dots, so the upload is refused even though the
    // picture is the same as above.
    expect((await upload('..', picture)).status).toBe(422)
  })
})

test('recognises saved data with outdated samples', () => {
  const folder = mkdtempSync(join(tmpdir(), 'backend-'))
  const file = join(folder, 'data.sqlite')
  // Opens the same file on a given day of March 2026 and closes it again, so each call sees only
  // what was saved in the file.
  const hasOldSamples = (day: number) => {
    const backend = createBackend({ file, now: () => new Date(2026, 2, day) })
    const answer = backend.hasOldSamples()
    backend.close()
    return answer
  }
  // The first call creates the data and the second opens it eight days later. Age alone does not
  // make samples outdated.
  expect([hasOldSamples(1), hasOldSamples(9)]).toEqual([false, false])
  const store = new Store(openFile(file))
  // Removes the noted sample version behind the back end's back. Saved data without it counts as
  // outdated.
  store.remove('admin', 'sample_version', 1)
  store.close()
  expect(hasOldSamples(9)).toBe(true)
  rmSync(folder, { recursive: true })
})
