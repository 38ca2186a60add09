import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

it('makes one ticket of each action, names those that could not be raised, and raises only them anew', async () => {
  const backend = createBackend()
  const asha = backend.rows('users').find(({ email }) => email === 'asha@acme.co')!
  const rule = backend.insert('minutes_tenant', { name: 'Shift change', entity_id: 1 })
  const raised = () =>
    backend
      .rows('tickets')
      .filter(({ description }) => ['Oil the doors', 'Buy lamps'].includes(String(description)))
  const stored = () => backend.rows('meeting').find(({ meeting_id }) => meeting_id === rule.id)!

  const client = await openClient('/meetings', { backend })
  await client.click('Schedule Shift change')
  await client.fill('Date', '05-01-2027')
  await client.fill('Time', '10:00')
  await client.click('Save')
  await client.click('Add Minutes Shift change')
  const { id } = stored()
  await client.fill(`Minutes (ME${id}-1)`, 'Oil the doors')
  await client.choose('Type', 'Action')
  await client.choose('Assigned to', 'Asha Rao')
  await client.click('Add minute')
  const second = await client.beside(`ME${id}-2`)
  await second.fill(`Minutes (ME${id}-2)`, 'Buy lamps')
  await second.choose('Type', 'Action')
  await second.choose('Assigned to', 'Asha Rao')

  client.loseAnswer('POST', 'tapi/tickets')
  client.fail('POST', 'tapi/tickets')
  await client.click('Save')
  await client.see(`no ticket was raised for ME${id}-2`)
  await client.click('OK')
  expect([raised().length, stored().action_points]).toMatchObject([1, [{ minutes: 'Oil the doors' }]])

  client.fail('PUT', `tapi/meeting/${id}`)
  await client.click('Save')
  await client.see('The minutes were not saved, but the tickets are raised')
  await client.click('Save')
  await client.see('Assigned Sucessfully')
  expect(raised().map(({ ticket_status, assigned_to }) => [ticket_status, assigned_to])).toEqual([
    ['Assigned', [asha.id]],
    ['Assigned', [asha.id]],
  ])
  expect(stored().minutes_type).toBe('Closed')
})
