/*
 * Checks that a session sees one company at a time, and that product lists follow what is switched
 * on for the tenant. Each test creates its own backend, prepares rows in it directly and then
 * signs in to make calls.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { sampleUsers } from '../../seed'
import { signIn } from '../../testing'

test('lets someone with accounts in two companies switch between them, and shows the records of one at a time', async () => {
  const backend = createBackend()
  const { id: _, ...meera } = backend.row('users', { email: 'meera@acme.co' })
  // The copy drops the old id but keeps the email, which is what links the two accounts.
  const second = backend.insert('users', { ...meera, emp_ref_no: null, entity_id: 2, entity: [2] })
  const call = await signIn('User', 'acme', backend)
  const { body } = await call('GET', '/tapi/get_features_by_role/1')
  expect((body.data as Row[])[0]?.entity_list).toMatchObject([{ id: 1 }, { id: 2 }])
  // Being able to choose company 2 is not enough: its records stay closed until the session has
  // moved.
  expect((await call('GET', '/tapi/region?entity_id=2')).status).toBe(403)

  const moved = await call('GET', '/tapi/get_email_by_entity?email=meera@acme.co&entity_id=2')
  expect(moved.body.data).toMatchObject({ id: second.id })
  expect((await call('GET', '/tapi/region?entity_id=2')).status).toBe(200)
  // Moving replaces the access to company 1 instead of adding to it.
  expect((await call('GET', '/tapi/region?entity_id=1')).status).toBe(403)
  expect((await call('GET', '/tapi/get_email_by_entity?email=meera@acme.co&entity_id=1')).status).toBe(200)
  // Neither account belongs to company 3.
  expect((await call('GET', '/tapi/get_email_by_entity?email=meera@acme.co&entity_id=3')).status).toBe(403)
})

test('leaves out products that are switched off for the tenant, even if they were the only ones of a user', async () => {
  const backend = createBackend()
  const { id } = backend.row('clients', { sub_domain: 'orchid' })
  const { id: product_id, code } = backend.rows('product')[1]!
  const { email } = sampleUsers.find(({ tenant }) => tenant === 'orchid')!
  const nisha = backend.rows('users', 'orchid').find((user) => user.email === email)!
  backend.insert('user_products', { users_id: nisha.id, product_id }, 'orchid')
  const owner = await signIn('Platform owner', 'admin', backend)
  const call = await signIn('Administrator', 'orchid', backend)
  // Sets the tenant's products as the platform owner, then reads both product lists as the
  // tenant's user.
  const productsWith = async (product_ids: unknown[]) => {
    await owner('PUT', `/api/clients/${id}`, { client: { product_ids } })
    const { body } = await call('GET', '/tapi/get_features_by_role/1')
    return [(body.data as Row[])[0]!.product_list, body.products_by_users]
  }
  expect(await productsWith([1, product_id])).toEqual([[code], [{ product_code: code }]])
  // The user's own product is now switched off. The list must be empty and not fall back to
  // product 1.
  expect(await productsWith([1])).toEqual([[], []])
})
