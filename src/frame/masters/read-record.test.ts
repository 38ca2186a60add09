/*
 * Opens master forms in a test client, saves them and compares the backend's rows afterwards. Two
 * tests edit records that have to be read from their row in the list. The last one changes the
 * record through a second session while its form is open, and expects the save to be refused.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'

test('edits a record even if the service only returns its list', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/Industry', { as: 'owner', backend })
  const { id, name } = backend.rows('industry').find(({ active }) => active)!
  await (await client.beside(String(name))).click('Edit')
  await expect.poll(() => client.valueOf('Name')).toBe(name)
  await client.fill('Name', 'Aviation')
  await client.click('Save')
  await client.see('Industry updated successfully!')
  expect(backend.rows('industry').find((one) => one.id === id)).toMatchObject({ name: 'Aviation' })
})

// The stem and the list address are separate because they can differ: `/subchannel/edit/…` opens
// the form, and saving leads back to `/Subchannel`.
test.each([
  ['sub_channels', '/subchannel', '/Subchannel', 'Subchannel', 'Update', 'name', { channel_id: 2 }],
  [
    'route_mstr',
    '/route_mstr',
    '/route_mstr',
    'Route Name',
    'Save',
    'routeno',
    { location_id: [3], location_name: 'Dwarka' },
  ],
])(
  'edits a record of %s from its row in the list, and keeps fields that the row lacks',
  async (table, stem, list, label, save, key, kept) => {
    const client = await openClient(list)
    const { id } = client.backend.insert(table, { [key]: 'Hills', ...kept, entity_id: 1 })
    // The 404 forces the form to fall back to the list, where the reader looks among the active
    // rows first and then among the inactive ones.
    client.fail('GET', `tapi/${table}/${id}`, 404)
    await client.goTo(`${stem}/edit/${id}`)
    await client.see('Leave empty to keep the current value')
    expect(await client.valueOf(label)).toBe('Hills')
    await client.fill(label, 'Hill towns')
    await client.click(save)
    await client.at(list)
    expect(client.backend.rows(table).at(-1)).toMatchObject({ [key]: 'Hill towns', ...kept })
  },
)

test('does not change a record that a colleague has inactivated', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = backend.insert('store', { code: 'S1', name: 'Mall', zone: 'North', entity_id: 1 })
  const client = await openClient(`/store/edit/${id}`, { backend: withOtherForms(backend) })
  // The form must have loaded the record before the colleague inactivates it. Otherwise the change
  // would not fall between loading and saving.
  await expect.poll(() => client.valueOf('Name')).toBe('Mall')
  const colleague = await signIn('Administrator', 'acme', backend)
  await colleague('PUT', `/tapi/store/${id}/inactivate`, {})
  await client.fill('Zone', 'South')
  await client.click('Update')
  await client.see('This record has been inactivated in the meantime.')
  expect(backend.rows('store').find((store) => store.id === id)).toMatchObject({ zone: 'North' })
})
