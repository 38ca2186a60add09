/*
 * Sends three changes as one signed-in user to two meetings that differ in their participants,
 * then compares the statuses and the stored row.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

it('lets participants write the minutes of their meeting, but not move it', async () => {
  const backend = createBackend()
  const call = await signIn('User', 'acme', backend)
  const { id: user } = backend.row('users', { email: 'meera@acme.co' })
  const meeting = { venue: 'Hall', active: true, entity_id: 1, created_by: null }
  // With `created_by` null, taking part can come from `user_ids` alone, which is what separates
  // `own` from `other`.
  const own = backend.insert('meeting', { ...meeting, user_ids: [user] })
  const other = backend.insert('meeting', { ...meeting, user_ids: [] })

  const change = async (id: number, meetings: object) =>
    (await call('PUT', `/tapi/meeting/${id}`, { meetings })).status
  const notes = { attended_by: [user], minutes_type: 'Closed' }
  expect([
    await change(own.id, notes),
    await change(own.id, { venue: 'Yard' }),
    await change(other.id, notes),
  ]).toEqual([200, 403, 403])
  // The refused move must leave the venue as it was, while the minutes are stored.
  expect(backend.rows('meeting').find(({ id }) => id === own.id)).toMatchObject({ ...notes, venue: 'Hall' })
})
