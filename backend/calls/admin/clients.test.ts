/*
 * Runs calls of the platform owner against a new backend in each test, then checks the answers and
 * the stored rows. The owner signs in under the prefix 'admin' and makes the change; where a
 * tenant is concerned, a second caller signed in under the tenant's prefix shows the effect. Both
 * callers must share one backend object, because one reads what the other has written.
 */
import { expect, it } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { caller, signIn } from '../../testing'

/**
 * The default id of 0 marks a company as new: saving a client adds a row for it, while a stored id
 * makes the same call change that company instead.
 */
const company = (name: string, country: string, id = 0) => ({
  id,
  name,
  country,
  financial_year: '01-04/31-03',
  active: true,
})
/**
 * The capital in the sub-domain matters: the logins below send it in lower case, so they succeed
 * only if case is ignored.
 */
const client = {
  name: 'Northern Group',
  person_name: 'Ines Costa',
  email: 'ines@northern.co',
  sub_domain: 'Northern',
  product_ids: [1],
  client_type: 'Group',
  noof_companies: 2,
  entities: [company('Northern India', 'IN'), company('Northern Portugal', 'PT')],
}

it('creates a tenant whose first user can sign in, even after its sub-domain has changed', async () => {
  const backend = createBackend()
  const owner = await signIn('Platform owner', 'admin', backend)
  const { id } = (await owner('POST', '/api/clients', { client })).body.data as Row
  // Both companies were sent with id 0, so two rows must exist that carry the id of the new
  // client.
  expect(backend.rows('entities').filter(({ client_id }) => client_id === id)).toMatchObject([
    { name: 'Northern India' },
    { name: 'Northern Portugal' },
  ])

  // The first password is taken from the last mail in the list, so nothing that creates another
  // mail may come between saving the client and this read.
  const mails = (await owner('GET', '/api/mails')).body.data as Row[]
  const { password } = mails.at(-1)!.parameters as { password: string }
  // Gives undefined when the login is refused, so the same helper serves prefixes that must work
  // and one that must have stopped working. The result in the body decides, not the HTTP status.
  const enter = async (prefix: string) => {
    const answer = await caller(backend)('POST', '/api/sessions/login', {
      email: client.email,
      password,
      prefix,
    })
    return answer.body.result === 'success' ? caller(backend, String(answer.body.token)) : undefined
  }
  const user = (await enter('cmp_northern'))!
  const account = (await user('GET', '/tapi/get_features_by_role/1')).body
  expect(account.data).toMatchObject([
    {
      entity_list: [{ name: 'Northern India' }, { name: 'Northern Portugal' }],
      product_list: ['MIROVANE_CHCK'],
    },
  ])
  // This region stands for the tenant's data. It is saved under the old sub-domain and read under
  // the new one, which works because rows are stored by the client's `place`, not by its
  // sub-domain.
  expect((await user('POST', '/tapi/region', { region: { name: 'Minho' } })).status).toBe(200)

  const [first] = backend.rows('entities').filter(({ client_id }) => client_id === id)
  // The stored id renames the first company, and id 0 adds another. Northern Portugal is not sent
  // at all and must still be listed below, which makes three companies in the end.
  const entities = [company('Northern Asia', 'IN', first!.id), company('Northern Spain', 'ES')]
  await owner('PUT', `/api/clients/${id}`, { client: { ...client, sub_domain: 'north', entities } })
  expect(await enter('northern')).toBeUndefined()
  const later = (await enter('north'))!
  expect((await later('GET', '/tapi/region')).body.data).toMatchObject([{ name: 'Minho' }])
  const [changed] = (await later('GET', '/tapi/get_features_by_role/1')).body.data as Row[]
  expect((changed!.entity_list as Row[]).map(({ name }) => name)).toEqual([
    'Northern Asia',
    'Northern Portugal',
    'Northern Spain',
  ])
})

// Each row replaces one field of the valid client, so a refusal can only come from that field. The
// space in ' Admin' and the capitals in 'ACME' require a comparison that ignores both.
it.each([
  ['the sub-domain of the platform', { sub_domain: ' Admin' }],
  ['the sub-domain of an active tenant', { sub_domain: 'ACME' }],
  ['a sub-domain that cannot be part of an address', { sub_domain: 'north/../acme' }],
  ['the company of another tenant', { entities: [company('Mine', 'IN', 1)] }],
])('rejects a new client with %s', async (_, changes) => {
  const backend = createBackend()
  const owner = await signIn('Platform owner', 'admin', backend)
  const answer = await owner('POST', '/api/clients', { client: { ...client, ...changes } })
  expect(answer.status).toBeGreaterThan(400)
  // In the last case the client's row is added before its companies are checked, so this also
  // proves that a refused call leaves none of its writes behind.
  expect(backend.rows('clients').some(({ name }) => name === client.name)).toBe(false)
})

it('removes the right to a screen that the platform owner has inactivated', async () => {
  const backend = createBackend()
  const owner = await signIn('Platform owner', 'admin', backend)
  // Signs in anew on each call, so the second list comes from a session that began after the
  // change.
  const codes = async () => {
    const user = await signIn('Administrator', 'acme', backend)
    const { body } = await user('GET', '/tapi/get_features_by_role/1')
    return (body.screen_by_users as unknown as Row[]).map(({ screen_code }) => screen_code)
  }
  expect(await codes()).toContain('SCN_REGION')
  const region = backend.row('screen_rights', { screen_code: 'SCN_REGION' })
  await owner('PUT', `/api/screen_rights/${region.id}/inactivate`, {})
  expect(await codes()).not.toContain('SCN_REGION')
})

it("hides first passwords from template authors, and protects the platform owner's account and rights", async () => {
  const backend = createBackend()
  const [owner, author] = [
    await signIn('Platform owner', 'admin', backend),
    await signIn('Author of templates', 'admin', backend),
  ]
  expect((await author('GET', '/api/mails')).status).toBe(403)
  expect((await author('POST', '/api/clients', { client })).status).toBe(403)

  const rights = (await owner('GET', '/api/common_rights')).body.data as Row[]
  const key = rights.find(({ screen_code }) => screen_code === 'COMMON_SCN_USER_TYPE')!
  // The code is taken out before the right is sent back, so each attempt below differs from the
  // stored right in one flag only.
  const { screen_code: _, ...right } = key
  const change = (common_rights: object) => owner('PUT', `/api/common_rights/${key.id}`, { common_rights })
  expect((await change({ ...right, edit_screen: false })).status).toBe(422)
  expect((await change({ ...right, add_screen: false })).status).toBe(200)
  // Record 1 is protected in both tables. Inactivating user 2 and renaming user type 1 still
  // succeed, so the refusal depends on the record and on the kind of change, not on the call as
  // such.
  expect((await owner('PUT', '/api/usertypes/1/inactivate', {})).status).toBe(422)
  expect((await owner('PUT', '/api/common_users/1/inactivate', {})).status).toBe(422)
  expect((await owner('PUT', '/api/common_users/2/inactivate', {})).status).toBe(200)
  expect(
    (await owner('PUT', '/api/usertypes/1', { usertypes: { code: 'ADMIN', name: 'Owner' } })).status,
  ).toBe(200)
})

it.each([
  ['usertypes', { code: ' admin', name: 'Helper' }],
  ['product', { code: 'MIROVANE_CHCK', name: 'Copy' }],
  ['partners', { name: 'Twin', email: 'OM@liftwise.co' }],
])('allows only one active record with the same code or email in %s', async (table, record) => {
  const backend = createBackend()
  const owner = await signIn('Platform owner', 'admin', backend)
  expect((await owner('POST', `/api/${table}`, { [table]: record })).status).toBe(422)
  // Inserting straight into the backend avoids the check made on POST. The inactive copy is
  // allowed to exist, but activating it would give two active records with the same value.
  const unused = backend.insert(table, { ...record, active: false }, 'admin')
  expect((await owner('PUT', `/api/${table}/${unused.id}/activate`, {})).status).toBe(422)
})

it("adds a new platform process to every tenant, next to the tenant's own", async () => {
  const backend = createBackend()
  const [owner, tenant] = [
    await signIn('Platform owner', 'admin', backend),
    await signIn('Administrator', 'acme', backend),
  ]
  const own = (await tenant('POST', '/tapi/process', { process: { name: 'Our own' } })).body.data as Row
  const added = (await owner('POST', '/api/process', { process: { name: 'Audit' } })).body.data as Row
  const seen = (await tenant('GET', '/tapi/process?active=true')).body.data as Row[]
  // The tenant finds the platform's process under the very id that the owner received. The list
  // follows the order in which the two were added, so swapping the two POST calls would break
  // this.
  expect(seen.slice(-2)).toMatchObject([
    { id: own.id, name: 'Our own' },
    { id: added.id, name: 'Audit' },
  ])
  expect((await owner('POST', '/api/process', { process: { name: ' ' } })).status).toBe(422)
})
