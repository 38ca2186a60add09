import { createBackend } from '../backend/backend'

/** Returns a back end in which more people report to the manager than one address can name. */
export function withLargeTeam() {
  const backend = createBackend()
  const { id: reporting_to_id } = backend.row('users', { email: 'vikram@acme.co' })
  const user = { reporting_to_id, active: true, entity: [1], entity_id: 1 }
  for (let place = 0; place < 301; place++) backend.insert('users', { name: `User ${place}`, ...user })
  return backend
}
