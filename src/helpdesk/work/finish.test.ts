import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

test('closes a part only once and keeps its comment while others still have to finish', async () => {
  const client = await openClient('/ticket/view/10', { as: 'manager' })
  await client.click('Closed')
  await client.fill('Comments', 'First coat')
  client.fail('PUT', 'tapi/tickets/10')
  await client.click('Submit')
  await client.see('Your part is closed, but the ticket does not show it yet.')
  await client.click('Try again')
  await client.see('Ticket Updated Successfully')
  await client.see('Comments: First coat')
  expect(client.sent('PUT', 'tapi/ticket_allocation/12')).toHaveLength(1)
  expect(client.backend.rows('tickets').find(({ id }) => id === 10)).toMatchObject({
    ticket_status: 'In progress',
  })
})

test('needs the service of a ticket only for assigning it', async () => {
  const backend = createBackend()
  const { service_id } = backend.row('tickets', { id: 10 })
  const client = await openClient('/profile', { as: 'manager', backend })
  client.fail('GET', `tapi/service/${service_id}`, 404)
  await client.goTo('/ticket/view/10')
  await client.click('Reassign')
  await client.click('Yes')
  await client.see('This could not be loaded')
  await client.click('Closed')
  await client.click('Submit')
  await client.see('Ticket Updated Successfully')
})
