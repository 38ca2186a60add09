import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { Person } from '../../../test/person'

it('stores the target of a new customer once, although the first answer was lost', async () => {
  const backend = createBackend()
  const client = await openClient('/customer_target', { backend })
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.fill('Target, Sunrise Towers', '500')
  await client.click('Save')
  await client.see('Choose the month for Sunrise Towers')
  await client.click('OK')
  await client.choose('Month, Sunrise Towers', 'Apr')
  client.loseAnswer('POST', 'tapi/customer_target_multiple_insert')
  await client.click('Save')
  await client.see('Not saved')
  await client.fill('Target, Sunrise Towers', '600')
  await client.click('Save')
  await client.see('Saved successfully')
  expect(backend.rows('customer_target').filter(({ entity_id }) => entity_id === 1)).toMatchObject([
    { target: '600' },
  ])
})

it('takes further months for a customer, each once', async () => {
  const backend = createBackend()
  const client = await openClient('/customer_target', { backend })
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.choose('Month, Sunrise Towers', 'Apr')
  await client.click('Further month Sunrise Towers')
  const further = new Person(document.querySelectorAll('tbody tr')[1]!)
  await further.choose('Month, Sunrise Towers', 'Apr')
  await client.click('Save')
  await client.see('Sunrise Towers has more than one target for Apr')
  await client.click('OK')
  await further.choose('Month, Sunrise Towers', 'May')
  await client.click('Save')
  await client.see('Saved successfully')
  const stored = backend.rows('customer_target').filter(({ entity_id }) => entity_id === 1)
  expect(stored.map(({ month }) => month)).toEqual(['Apr', 'May'])
})
