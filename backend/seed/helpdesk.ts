import type { Records } from '../engine/records'
import { adder } from './rows'

/** The services that tickets are raised for. */
export function seedHelpdesk(records: Records) {
  const add = adder(records)
  const [computers = 0, rooms = 0] = add('service_category', [
    { name: 'Computers', description: 'Hardware and programs', department_id: 5 },
    { name: 'Rooms', description: 'Light, power and cleaning', department_id: 3 },
    { name: 'People', description: 'Leave and letters', department_id: 6 },
  ])
  const service = {
    sl_response: 4,
    sl_response_timespan: 'Hours',
    sl_resolution: 2,
    sl_resolution_timespan: 'Day',
  }
  add('service', [
    {
      name: 'Laptop repair',
      service_category_id: computers,
      department_ids: [5],
      person_incharge: [3],
      ...service,
    },
    {
      name: 'New account',
      service_category_id: computers,
      department_ids: [5],
      person_incharge: [3],
      ...service,
    },
    {
      name: 'Broken light',
      service_category_id: rooms,
      department_ids: [3],
      person_incharge: [6],
      ...service,
    },
  ])
}
