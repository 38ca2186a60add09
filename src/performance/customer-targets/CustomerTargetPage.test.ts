import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

it('stores the target of a new customer once, although the first answer was lost', async () => {
  const backend = createBackend()
  const client = await openClient('/customer_target', { backend })
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.fill('Target, Sunrise Towers', '500')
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
