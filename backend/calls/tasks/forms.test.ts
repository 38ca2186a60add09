import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

test('lets the author and the people named in a form see it and fill it in, but not change it', async () => {
  const backend = createBackend()
  const [imran, meera] = await Promise.all(
    ['Technician', 'User'].map((role) => signIn(role, 'acme', backend)),
  )
  const names = async (call: typeof imran) =>
    ((await call!('GET', '/tapi/get_all_forms_master?entity_id=1&users=1')).body.data as Row[]).map(
      ({ form_name, created_by }) => [form_name, created_by],
    )
  expect(await names(imran)).toEqual([['Yearly inspections', 'Asha Rao']])
  expect(await names(meera)).toEqual([['Visits of the insurer', 'Vikram Nair']])

  const { id } = backend.row('form_maintenance', { form_name: 'Yearly inspections' })
  const write = async (call: typeof imran, form_maintenance: object) =>
    (await call!('PUT', `/tapi/form_maintenance/${id}`, { form_maintenance })).status
  const completed_form_data = [{ '1': 'City Mall' }]
  expect(await write(meera, { completed_form_data })).toBe(403)
  expect(await write(imran, { completed_form_data, form_data: [] })).toBe(403)
  expect(await write(imran, { completed_form_data })).toBe(200)
  expect(backend.rows('form_maintenance').find((form) => form.id === id)).toMatchObject({
    completed_form_data,
  })
})
