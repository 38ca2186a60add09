/*
 * Runs the closing of a ticket from the click on "Closed" to the final message, with a test
 * backend behind the page. Requests are made to fail on the way, and the stored rows then show
 * what a retry kept or scored. A test that prepares its own backend passes it to the client, so
 * that both work on the same rows.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dayjs, STORED_MOMENT } from '@/kit/values/dates'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'

// One test moves the clock. Without this reset, later tests would run at the moved time.
afterEach(() => void vi.useRealTimers())

test('closes a part only once and keeps its comment while others still have to finish', async () => {
  const client = await openClient('/ticket/view/10', { as: 'manager' })
  await client.click('Closed')
  await client.fill('Comments', 'First coat')
  // No file is attached, so the ticket is first written in the last step, when the part is already
  // closed.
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
  // Set up while another page is open, so the service is missing from the moment the ticket page
  // loads.
  client.fail('GET', `tapi/service/${service_id}`, 404)
  await client.goTo('/ticket/view/10')
  await client.click('Reassign')
  await client.click('Yes')
  await client.see('This could not be loaded')
  await client.click('Closed')
  await client.click('Submit')
  await client.see('Ticket Updated Successfully')
})

test('scores a part by when the user first tried to finish it, not by when the page was opened', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  const start = dayjs()
  const after = (minutes: number) => start.add(minutes, 'minute')
  const ticket = { excepted_close_date: after(10).format(STORED_MOMENT) }
  await admin('PUT', '/tapi/tickets/10', { ticket })
  const client = await openClient('/ticket/view/10', { as: 'manager', backend })
  await client.click('Closed')

  // The ticket is due at minute 10. This first attempt at minute 20 is 10 minutes late; counting
  // from the retry at minute 60 would give 50.
  vi.setSystemTime(after(20).toDate())
  client.fail('PUT', 'tapi/ticket_allocation/12')
  await client.click('Submit')
  await client.see('Your part was not closed.')
  vi.setSystemTime(after(60).toDate())
  await client.click('Submit')
  await client.see('Ticket Updated Successfully')
  const part = backend.row('ticket_allocation', { id: 12 })
  expect(part).toMatchObject({ without_slab: 0, closed_date: after(20).format(STORED_MOMENT) })
  // The stored value is in days: 10 minutes are 10 / 1440, or about 0.0069.
  expect(Number(part.time_taken_to_close) * 24 * 60).toBeCloseTo(10)
})

test('asks raisers who have done the work themselves to confirm it as well', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  // Makes the signed-in manager the raiser, which adds the request to confirm to the message.
  await admin('PUT', '/tapi/tickets/2', { ticket: { raised_by: 2 } })
  const client = await openClient('/ticket/view/2', { as: 'manager', backend })
  await client.click('Closed')
  await client.click('Submit')
  await client.see('Ticket Closed Successfully. You raised it yourself, so press "Confirm"')
})
