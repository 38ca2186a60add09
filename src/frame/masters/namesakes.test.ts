/*
 * Puts rows straight into the backend, then works through the pages to check when a shared name
 * blocks adding or activating a record, and when activation still succeeds.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

test('rejects new records and activations if the name already exists', async () => {
  const client = await openClient('/welcome')
  client.backend.insert('region', { name: 'Coast', entity_id: 1, active: false })
  await client.goTo('/region/add')
  await client.fill('Region', 'coast')
  await client.click('Add')
  await client.see('Region Already Exist (it is inactive, and can be activated again)')

  // Bypasses the form, which has just refused this name. The active COAST now blocks the inactive
  // Coast, although their case differs.
  client.backend.insert('region', { name: 'COAST', entity_id: 1 })
  await client.goTo('/region')
  await client.click('Inactive')
  await (await client.beside('Coast')).click('Activate')
  await (await client.beside('Do you want to activate')).click('Activate')
  await client.see('Coast could not be activated. There is already an active region with this name.')
  expect(client.backend.row('region', { name: 'Coast' })).toMatchObject({ active: false })
})

test('compares services by name, not by category number', async () => {
  const client = await openClient('/welcome')
  const add = (service: string, fkcategory_id: string, active: boolean) =>
    client.backend.insert('service_mstr', { service, fkcategory_id, active, entity_id: 1 })
  // Oil and Lamp share category 5 but no name, so Oil can be activated. The Rope rows share a name
  // across categories 6 and 7, so the inactive one is refused.
  add('Oil change', '5', false)
  add('Lamp change', '5', true)
  add('Rope change', '6', false)
  add('Rope change', '7', true)
  await client.goTo('/lift_service')
  for (const [name, outcome] of [
    ['Rope change', 'There is already an active service with this name.'],
    ['Oil change', 'Activated successfully'],
  ] as const) {
    await client.click('Inactive')
    await (await client.beside(name)).click('Activate')
    await (await client.beside('Do you want to activate')).click('Activate')
    await client.see(outcome)
  }
})
