import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

test('rejects new records and activations if the name already exists', async () => {
  const client = await openClient('/welcome')
  client.backend.insert('region', { name: 'Coast', entity_id: 1, active: false })
  await client.goTo('/region/add')
  await client.fill('Region', 'coast')
  await client.click('Add')
  await client.see('Region Already Exist (it is inactive, and can be activated again)')

  client.backend.insert('region', { name: 'COAST', entity_id: 1 })
  await client.goTo('/region')
  await client.click('Inactive')
  await (await client.beside('Coast')).click('Activate')
  await (await client.beside('Do you want to activate')).click('Activate')
  await client.see('Coast could not be activated. There is already an active region with this name.')
  expect(client.backend.row('region', { name: 'Coast' })).toMatchObject({ active: false })
})
