/*
 * Seeds service categories, then services that point to them, then three tickets that point to
 * both. The ids returned by each step feed the next, so the order of the steps matters. Every
 * ticket also gets one allocation row for each person it is assigned to. Users are found by email
 * and must be in the records already.
 */
import { addDays, toDay, toMoment } from '../engine/dates'
import type { Records } from '../engine/records'
import { adder } from './rows'

/** The services that tickets are raised for, and tickets in the hands of several people. */
export function seedHelpdesk(records: Records) {
  const add = adder(records)
  // The ids come back in the order of the rows. The third category has no service here, so its id
  // is not picked up.
  const [computers = 0, rooms = 0] = add('service_category', [
    { name: 'Computers', description: 'Hardware and programs', department_id: 5 },
    { name: 'Rooms', description: 'Light, power and cleaning', department_id: 3 },
    { name: 'People', description: 'Leave and letters', department_id: 6 },
  ])
  // The limits are held twice, as a number with its unit and in seconds: 4 hours are 4 × 3,600 =
  // 14,400, and 2 days are 2 × 86,400 = 172,800. Change both together.
  const service = {
    ...{ sl_response: 4, sl_response_timespan: 'hrs', sla_response_tme: 14_400 },
    ...{ sl_resolution: 2, sl_resolution_timespan: 'days', sla_reslove_tme: 172_800 },
    ...{ assign_type: false, cat_assgn: false },
  }
  const [laptops, accounts, lights] = add('service', [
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

  // An unknown name gives undefined instead of an error, so a missing user shows up only as an
  // empty field on the ticket.
  const user = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]?.id
  // Joins a day counted from `records.now` with a fixed time. For `closing(-1, '17:00:00')` the
  // ticket was due yesterday at five.
  const closing = (days: number, time: string) => `${toDay(addDays(records.now, days))} ${time}`
  const yesterday = addDays(records.now, -1)
  const tickets = [
    {
      ...{ service_id: lights, service_category_id: rooms, department_id: 3, raised_by: user('meera') },
      description: 'The lamp over the main entrance flickers',
      ...{ assigned_to: [user('imran')], ticket_status: 'Assigned' },
      excepted_close_date: closing(0, '23:30:00'),
    },
    {
      ...{ service_id: laptops, service_category_id: computers, department_id: 5, raised_by: user('imran') },
      description: 'The laptop of the workshop does not start',
      ...{ assigned_to: [user('vikram')], ticket_status: 'In progress' },
      excepted_close_date: closing(-1, '17:00:00'),
    },
    {
      ...{
        service_id: accounts,
        service_category_id: computers,
        department_id: 5,
        raised_by: user('vikram'),
      },
      description: 'An account for the new technician',
      ...{ assigned_to: [user('meera'), user('asha')], ticket_status: 'Assigned' },
      excepted_close_date: closing(2, '12:00:00'),
    },
  ]
  for (const [index, ticket] of tickets.entries()) {
    // Numbers follow the place in the list, from TKT-1001 to TKT-1003, so inserting a ticket in
    // the middle renumbers those after it.
    const tkt_id = `TKT-${1001 + index}`
    const { id } = records.insert('tickets', {
      tkt_id,
      ...ticket,
      person_incharge: ticket.assigned_to,
      sla: '2 Days',
      raised_date: toDay(yesterday),
      assigned_by: user('asha'),
      assigned_date: toMoment(yesterday),
    })
    // The third ticket has two assignees and so gets two rows, both with the same number, ticket
    // id and closing date.
    for (const assigned_to of ticket.assigned_to) {
      records.insert('ticket_allocation', {
        ticket_no: tkt_id,
        ticket_id: id,
        assigned_to,
        assigned_status: 0,
        sequence_status: false,
        sequence_order: 0,
        ticket_expected_close_date: ticket.excepted_close_date,
      })
    }
  }
}
