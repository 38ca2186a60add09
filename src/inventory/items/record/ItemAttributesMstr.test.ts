/*
 * Edits item 5 through a test client and reads the results from the backend's rows and the page's
 * fields. The first test saves one attribute of each kind; the second shows that the area follows
 * the measures, yet keeps a value typed over it until a measure really changes.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'

test('lets the user enter text and numbers as attributes', async () => {
  const backend = createBackend()
  const kinds = { Text: 'Finish', Integer: 'Weight' }
  for (const [field_type, name] of Object.entries(kinds))
    backend.insert('attribute_lookup_type', { name, field_type, active: true })
  const client = await openClient('/item_mstr/edit/5', { backend })
  await client.click('Attributes')
  await client.fill('Finish', 'Brushed')
  await client.fill('Weight', '12')
  await client.click('Save')
  await client.see('Item saved')
  const stored = backend.rows('item_mstr_attribute').map(({ attribute_text }) => attribute_text)
  expect(stored).toEqual(expect.arrayContaining(['Brushed', '12']))
})

test('calculates the area only when a measure changes', async () => {
  const client = await openClient('/item_mstr/edit/5')
  await client.click('Attributes')
  await client.fill('Length', '15')
  await client.fill('Breadth', '10')
  expect(await client.valueOf('Sqft')).toBe('150')
  await client.fill('Sqft', '250')
  // The length is 15 already, so this is no change and the typed 250 stays.
  await client.fill('Length', '15')
  expect(await client.valueOf('Sqft')).toBe('250')
  // A real change replaces the typed value: 15 × 10 × 2 = 300.
  await client.fill('Height', '2')
  expect(await client.valueOf('Sqft')).toBe('300')
})
