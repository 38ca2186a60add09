/*
 * Seeds categories, services and eleven tickets, each with a history row and one allocation for
 * each assignee. Three tickets are written out in full, while eight more start from shared fields
 * and change only what differs. Both lists then run through a single loop, which derives the
 * fields that depend on the status or on having assignees. Ids flow from categories to services to
 * tickets, so this order has to stay. Users must be seeded first.
 */
import { addDays, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { toIds } from '../../engine/values'
import { adder } from '../rows'

/** Adds the services that tickets are raised for, and tickets in every state. */
export function seedHelpdesk(records: Records) {
  const add = adder(records)
  const [computers = 0, rooms = 0, people = 0] = add('service_category', [
    { name: 'Computers', description: 'Hardware and programs', department_id: 5 },
    { name: 'Rooms', description: 'Light, power and cleaning', department_id: 3 },
    { name: 'People', description: 'Leave and letters', department_id: 6 },
  ])
  // The seconds repeat the limits beside them: 4 hours are 14,400 and 2 days are 172,800. A change
  // to one needs the same change to the other.
  const service = {
    sl_response: 4,
    sl_response_timespan: 'hrs',
    sla_response_tme: 14_400,
    sl_resolution: 2,
    sl_resolution_timespan: 'days',
    sla_reslove_tme: 172_800,
    assign_type: false,
    cat_assgn: false,
  }
  // The ids are taken by position, and the gap skips the leave letter, which no ticket uses. A
  // service added in the middle would shift the names after it. In the last service the shared
  // fields come first, so that its own `assign_type` wins.
  const [laptops, accounts, lights, , passwords] = add('service', [
    {
      name: 'Laptop repair',
      service_category_id: computers,
      department_ids: [5, 2],
      person_incharge: [3],
      secondary_users: [2, 4, 8],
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
      department_ids: [3, 2],
      person_incharge: [6, 2],
      secondary_users: [4, 7],
      ...service,
    },
    {
      name: 'Leave letter',
      service_category_id: people,
      department_ids: [6],
      person_incharge: [5],
      ...service,
    },
    // Tickets for this service go to the person who has the fewest.
    {
      ...service,
      name: 'Forgotten password',
      service_category_id: computers,
      department_ids: [5],
      person_incharge: [3],
      secondary_users: [7, 8],
      assign_type: true,
    },
  ])

  // A name without a user gives undefined and raises no error.
  const user = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]?.id
  const closing = (days: number, time: string) => `${toDay(addDays(records.now, days))} ${time}`
  const yesterday = addDays(records.now, -1)
  const tickets = [
    {
      service_id: lights,
      service_category_id: rooms,
      department_id: 3,
      raised_by: user('meera'),
      description: 'The lamp over the main entrance flickers',
      assigned_to: [user('imran')],
      ticket_status: 'Assigned',
      excepted_close_date: closing(0, '23:30:00'),
    },
    {
      service_id: laptops,
      service_category_id: computers,
      department_id: 5,
      raised_by: user('imran'),
      description: 'The laptop of the workshop does not start',
      assigned_to: [user('vikram')],
      ticket_status: 'In progress',
      excepted_close_date: closing(-1, '17:00:00'),
    },
    {
      service_id: accounts,
      service_category_id: computers,
      department_id: 5,
      raised_by: user('vikram'),
      description: 'An account for the new technician',
      assigned_to: [user('meera'), user('asha')],
      ticket_status: 'Assigned',
      excepted_close_date: closing(2, '12:00:00'),
    },
  ]
  const plant = [user('sunita'), user('rajesh')]
  // Base for the second list of tickets. Each of them spreads it first, so the password ticket can
  // replace the service, category and department.
  const raised = { service_id: lights, service_category_id: rooms, department_id: 3, raised_by: user('asha') }
  // The closing date is added at the end of this list from the place of the ticket: place 0 was
  // due two days ago, place 2 is due today and place 7 in five days.
  const more = [
    { ...raised, description: 'A new lamp for the meeting room', assigned_to: [], ticket_status: null },
    {
      ...raised,
      description: 'The door of the store sticks',
      assigned_to: plant,
      ticket_status: 'Hold',
      hold_by: user('asha'),
      hold_comments: 'The hinge is on its way',
      hold_date: toMoment(yesterday),
    },
    {
      ...raised,
      description: 'No light in the lift shaft',
      assigned_to: plant,
      ticket_status: 'Awaiting response',
    },
    { ...raised, description: 'The fan in the hall is loud', assigned_to: plant, ticket_status: 'Closed' },
    { ...raised, description: 'A second key for the gate', assigned_to: [], ticket_status: 'Cancelled' },
    {
      ...raised,
      service_id: passwords,
      service_category_id: computers,
      department_id: 5,
      description: 'The password of the stock list is lost',
      assigned_to: [user('sunita')],
      ticket_status: 'Reopened',
    },
    // The assignees work one after the other.
    {
      ...raised,
      description: 'Paint the control room',
      ticket_status: 'Assigned',
      assigned_to: [user('vikram'), user('imran')],
      parts: [1, 2].map((sequence_order) => ({ sequence_status: true, sequence_order, assigned_status: 1 })),
    },
    // Each assignee has a separate task.
    {
      ...raised,
      description: 'Move the workshop',
      assigned_to: plant,
      ticket_status: 'Assigned',
      parts: ['Pack the tools', 'Set up the benches'].map((task, place) => ({
        task,
        assigned_status: 1,
        dependent_on: place,
      })),
    },
  ].map((ticket, index) => ({ ...ticket, excepted_close_date: closing(index - 2, '17:00:00') }))

  // Brings both lists to one shape with `parts`, which is empty unless the ticket brings its own.
  // In the second list the default stands before the spread, because after it the ticket's parts
  // would be lost. Taking `parts` out here keeps it off the stored ticket, since it belongs to the
  // allocations.
  for (const [index, { parts = [], ...ticket }] of [
    ...tickets.map((ticket) => ({ ...ticket, parts: [] as object[] })),
    ...more.map((ticket) => ({ parts: [] as object[], ...ticket })),
  ].entries()) {
    // The three full tickets get TKT-1001 to TKT-1003 and the other eight TKT-1004 to TKT-1011.
    // `seedMeetings` uses TKT-1012, so a further ticket here would clash with it.
    const tkt_id = `TKT-${1001 + index}`
    const { department_ids, person_incharge } = records.get('service', ticket.service_id)!
    // Work counts as done in both states, but only a closed ticket also gets the customer's
    // confirmation and rating below. `String` turns the null status into a text that matches
    // neither.
    const isDone = ['Awaiting response', 'Closed'].includes(String(ticket.ticket_status))
    // The people in charge are those of the service followed by the assignees, and the set drops
    // anyone named in both. Tickets without assignees get no assigning person, date or department.
    // A finished ticket names its first assignee as the one who closed it.
    const stored = {
      tkt_id,
      ...ticket,
      service_dept: department_ids,
      person_incharge: [...new Set([...toIds(person_incharge), ...toIds(ticket.assigned_to)])],
      sla: '48:00:00',
      raised_date: toDay(addDays(records.now, -4)),
      ...(ticket.assigned_to.length
        ? { assigned_by: user('asha'), assigned_date: toMoment(yesterday), assigned_dept: department_ids }
        : {}),
      ...(isDone ? { closed_by: ticket.assigned_to[0], closed_date: toMoment(records.now) } : {}),
      ...(ticket.ticket_status === 'Closed'
        ? { cust_status: 'Confirm', cust_rating: 4, cust_comments: 'Quiet at last' }
        : {}),
    }
    const { id } = records.insert('tickets', stored)
    // The history row repeats the stored ticket, with the raiser as its creator and a moment on
    // the same day as `raised_date`.
    records.insert('ticket_history', {
      ...stored,
      ticket_id: id,
      history_status: 'Ticket Raised',
      created_by: ticket.raised_by,
      inserted_at: toMoment(addDays(records.now, -4)),
    })
    for (const [place, assigned_to] of ticket.assigned_to.entries()) {
      // The part at the assignee's place is spread last and overrides the defaults. For the
      // control room, the first assignee gets `sequence_order` 1 and the second 2, both with
      // `sequence_status` true. For the workshop, `dependent_on` is 0 for the first task and 1 for
      // the second. Without parts the defaults stand.
      records.insert('ticket_allocation', {
        ticket_no: tkt_id,
        ticket_id: id,
        assigned_to,
        assigned_status: 0,
        sequence_status: false,
        sequence_order: 0,
        ticket_expected_close_date: ticket.excepted_close_date,
        ...(isDone
          ? { status: 'completed', closed_date: toMoment(records.now), slab_flag: false, without_slab: 100 }
          : {}),
        ...parts[place],
      })
    }
  }
}
