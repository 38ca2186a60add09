import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

test('a taken name is refused, and a service whose answer was lost is stored once, its limits in seconds', async () => {
  const client = await openClient('/service/add')
  await client.fill('Service', 'Laptop repair')
  await client.click('Add')
  await client.see('service Already Exist')
  await client.click('OK')
  await client.fill('Service', 'Phone repair')
  await client.choose('Service Category', 'Computers')
  await client.choose('Department', 'Service')
  await client.fill('SLA for Response', '1.5')
  await client.choose('Response Type', 'Hours')
  await client.fill('SLA for Resolution', '2')
  client.loseAnswer('POST', 'tapi/service')
  await client.click('Add')
  await client.at('/service')
  const added = client.backend.rows('service').filter(({ name }) => name === 'Phone repair')
  expect(added).toHaveLength(1)
  expect(added[0]).toMatchObject({
    ...{ sla_response_tme: 5400, sla_reslove_tme: 0, assign_type: false, user_flag: false },
    ...{ adopt_date: null, master_template_id: 0 },
  })
})
