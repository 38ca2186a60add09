/*
 * Checks that editing a record does not move it to another entity. The first table calls entityOf
 * with '1' as the current entity; the second edits records through their pages and reads the row
 * that the backend then holds.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { entityOf } from './entity-of'

// The number 1 matches the current '1' and comes back as the session's text. An entity_id of null
// means all entities, whereas a record with neither field falls back to the current one.
it.each([
  ['its own entity', { entity_id: 3, entity: null }, 3],
  ['the current one, as the session has it', { entity: 1 }, '1'],
  ['none if it belongs to all of them', { entity_id: null }, null],
  ['the current one if its own is unknown', { name: 'Delhi' }, '1'],
])('a changed record is sent with %s', (_, stored, entity) => expect(entityOf(stored, '1')).toBe(entity))

test.each([
  ['roles', 'role', 'name', 'Role Name'],
  ['scenarios', 'scenarios', 'name', 'Scenario Name'],
  ['customer_designation', 'customer_designation', 'name', 'Customer Designation'],
  ['machine_room_position', 'machineRoomPosition', 'name', 'Machine Room Position'],
  ['material_mstr', 'material_mstr', 'matcode', 'Material Code'],
])(
  'keeps a record in all entities when it is edited in one of them: %s',
  async (table, page, name, label) => {
    const backend = createBackend()
    const { id } = backend.insert(table, { [name]: 'Everywhere', code: 'ES050', entity_id: null })
    const client = await openClient(`/${page}/edit/${id}`, { backend })
    await expect.poll(() => client.valueOf(label)).toBe('Everywhere')
    await client.fill(label, 'All places')
    await client.click('Update')
    // Reads the row afresh at each poll, because the click does not wait for the update to be
    // stored.
    const stored = () => backend.row(table, { id })
    await expect.poll(stored).toMatchObject({ [name]: 'All places', entity_id: null })
  },
)
