/*
 * Signs in a technician and a plain user on one backend, lists the forms that each may see, and
 * then writes to a single form as both. Refusals answer 403, and the accepted write is also looked
 * up in the stored rows, so its status alone does not count as proof.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

test('lets the author and the people named in a form see it and fill it in, but not change it', async () => {
  const backend = createBackend()
  const [imran, meera] = await Promise.all(
    ['Technician', 'User'].map((role) => signIn(role, 'acme', backend)),
  )
  const list = async (call: typeof imran, name: string) => {
    const users = backend.row('users', { name }).id
    return call!('GET', `/tapi/get_all_forms_master?entity_id=1&users=${users}`)
  }
  const names = async (call: typeof imran, user: string) =>
    ((await list(call, user)).body.data as Row[]).map(({ form_name, created_by }) => [form_name, created_by])
  expect(await names(imran, 'Imran Sheikh')).toEqual([['Yearly inspections', 'Asha Rao']])
  expect(await names(meera, 'Meera Iyer')).toEqual([['Visits of the insurer', 'Vikram Nair']])
  expect((await list(meera, 'Imran Sheikh')).status).toBe(403)

  const { id } = backend.row('form_maintenance', { form_name: 'Yearly inspections' })
  const write = async (call: typeof imran, form_maintenance: object) =>
    (await call!('PUT', `/tapi/form_maintenance/${id}`, { form_maintenance })).status
  const completed_form_data = [{ '1': 'City Mall' }]
  expect(await write(meera, { completed_form_data })).toBe(403)
  // The extra `form_data` turns filling in into changing the form itself, so the whole request is
  // refused even for a person named in it.
  expect(await write(imran, { completed_form_data, form_data: [] })).toBe(403)
  expect(await write(imran, { completed_form_data })).toBe(200)
  expect(backend.rows('form_maintenance').find((form) => form.id === id)).toMatchObject({
    completed_form_data,
  })
})
