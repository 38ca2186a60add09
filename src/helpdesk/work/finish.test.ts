import { expect, test } from 'vitest'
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
