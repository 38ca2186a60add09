/*
 * Turns a small text table into service tickets, each with a history and, unless it is open, an
 * allocation for each technician. The status read from a line decides which history entries, times
 * and closing fields are written. Lifts, categories and a checklist are taken from the records, so
 * these and the users must be seeded earlier. Tickets share the lifts in turn.
 */
import { addDays, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder } from '../rows'

/**
 * The status of each ticket, how many days ago it began, and whether it is a call or a planned visit. In a
 * "sequence", two technicians work one after the other.
 */
const TICKETS = `
  Open 0 call
  Assigned 0 call sequence
  Assigned 0 visit
  Travel Started 0 call
  In progress 0 visit
  In progress 1 call
  Pause 3 call
  Awaiting response 2 call
  Closed 7 visit
  Cancel 9 call
  Open -5 visit
`

/**
 * For these states the allocation gets no travel or working times.
 */
const NEVER_BEGUN = new Set(['Open', 'Assigned', 'Cancel'])

/** Adds service tickets raised by customers, and planned visits. */
export function seedTicketWork(records: Records) {
  const add = adder(records)
  const userOf = (email: string) => records.where('users', { email })[0]!.id
  const [asha, imran, gopal] = ['asha@acme.co', 'imran@acme.co', 'gopal@acme.co'].map(userOf) as [
    number,
    number,
    number,
  ]
  // Only live lifts that belong to a building are used, and all of them get the same coordinates.
  const lifts = records.where('lift', { status: 'Live' }).filter(({ building_id }) => building_id)
  for (const { id } of lifts) records.update('lift', id, { latitude: '28.6139', longitude: '77.2090' })
  const [checklist] = records.all('chcklistmasters').filter(({ ticket_category }) => ticket_category)
  const categories = records.all('ticket_category_mstr').map(({ id }) => id)
  const [comment] = add('global_mstr', [{ transaction_type: 'Customercomment', name: 'Lift does not move' }])

  for (const [place, line] of TICKETS.trim().split('\n').entries()) {
    // The status is matched as briefly as possible up to the number, so it may contain spaces. "In
    // progress 1 call" gives "In progress", 1, "call" and an empty last part, which counts as no
    // sequence.
    const [, status = '', ago, kind, sequence] = /^(.+?) (-?\d+) (\w+) ?(\w*)$/.exec(line.trim()) ?? []
    // The sign is turned round: 7 means a week ago, while the -5 of the last line lands five days
    // ahead.
    const day = addDays(records.now, -Number(ago))
    // Starts again at the first lift when there are more tickets than lifts. At least one lift is
    // required, or reading its id throws.
    const lift = lifts[place % lifts.length]!
    const isVisit = kind === 'visit'
    const ticket_code = `T-${201 + place}`
    const isAssigned = status !== 'Open'
    // A visit takes its category from the checklist, and a call takes one in turn and carries the
    // customer's comment.
    const [ticket_id] = add('ticket_detail', [
      {
        ticket_code,
        ticket_date: toDay(day),
        ticket_raised_time: '09:30',
        status,
        lift_id: lift.id,
        customer_id: lift.customer_id,
        auto_assign: isVisit,
        ticket_category: isVisit ? checklist?.ticket_category : categories[place % categories.length],
        ...(isVisit ? { checklist_id: checklist?.id, visit_no: 1 } : { customer_comment_id: comment }),
        contact_person_name: 'Rekha',
        contact_person_number: '9810012345',
        created_by: asha,
        ...(isAssigned ? { assigned_by: asha, assigned_date: toMoment(day) } : {}),
        ...(status === 'Closed' ? { user_comment: 'Works well', rating: 5 } : {}),
      },
    ])
    const entry = (operation: string, more = {}) => ({
      ticket_no: ticket_code,
      operation,
      done_by: asha,
      inserted_at: toMoment(day),
      ...more,
    })
    const technicians = sequence ? [imran, gopal] : [imran]
    const hasBegun = !NEVER_BEGUN.has(status)
    const isDone = status === 'Awaiting response' || status === 'Closed'
    // All entries of a ticket carry the same moment, so only their order here shows what came
    // first. A ticket awaiting a response has a "Closed" entry as well, because the technician's
    // work is finished. Planned visits are created by nobody, hence the null.
    add('fmsticket_detail_history', [
      entry('Created', isVisit ? { done_by: null } : {}),
      ...(isAssigned ? [entry('Assigned', { assigned_to: technicians })] : []),
      ...(isDone ? [entry('Closed', { done_by: imran, comments: 'Door belt adjusted' })] : []),
      ...(status === 'Pause' ? [entry('Pause', { done_by: imran, comments: 'Belt ordered' })] : []),
      ...(status === 'Cancel' ? [entry('Cancel', { comments: 'Called twice' })] : []),
    ])
    if (!isAssigned) continue
    // In a sequence the turns count from 1, so on T-202 Imran has 1 and Gopal 2. "Travel Started"
    // sets the travel time but no working time, and its allocation stays "Assigned". Finished
    // tickets become "Completed", and other states are copied from the ticket.
    add(
      'fms_ticket_detail_allocation',
      technicians.map((assigned_to, turn) => ({
        ticket_no: ticket_code,
        ticket_id,
        assigned_to,
        inserted_at: toMoment(day),
        ...(sequence
          ? { assigned_status: 1, sequence_status: true, sequence_order: turn + 1 }
          : { assigned_status: 0, sequence_order: 0 }),
        ...(hasBegun ? { travel_start_date: toDay(day), travel_start_time: '10:00' } : {}),
        ...(hasBegun && status !== 'Travel Started' ? { from_date: toDay(day), time_in: '10:40' } : {}),
        status: isDone ? 'Completed' : status === 'Travel Started' ? 'Assigned' : status,
      })),
    )
  }
}
