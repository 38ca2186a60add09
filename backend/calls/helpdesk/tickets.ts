import type { Call, Calls } from '../../engine/call'
import { chosen, filterRows, readKeys } from '../../engine/filters'
import { present, presenter } from '../../engine/present'
import type { Records } from '../../engine/records'
import { unguarded, visibleRow, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds, words } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { writeMail } from '../../mechanisms/outbox'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { userBelow } from '../tasks/task-reports'

const tickets = findTable('tickets')
const parts = findTable('ticket_allocation')
const allocations = { by: 'active ticket_no entity_id' }

/** The table without its access rules, for users who are involved in a ticket. */
const daily = unguarded(tickets)

/** Names of the events in the history, by the `history_type` that a request sends. */
const EVENTS: Partial<Record<string, string>> = {
  Raised: 'Ticket Raised',
  Assigned: 'Ticket Assigned',
  Reassigned: 'Ticket Reassigned',
  Hold: 'Ticket Hold',
  Reopened: 'Ticket Reopened',
  InProgress: 'Ticket In Progress',
  response: 'Ticket Awaiting response',
  closed: 'Ticket Closed',
}

/** The statuses of tickets whose assignees have nothing left to do. */
const DONE = new Set<unknown>(['Awaiting response', 'Closed', 'Cancelled'])

/** The fields of a single ticket, including its files and the names joined to it. */
export const WHOLE = [...tickets.record, ...Object.keys(tickets.names ?? {})]
const LISTED =
  words(`tkt_id raised_date raised_by raised_by_name description service_category service service_id
  ticket_status excepted_close_date assignedto_list`)
const PART = `assigned_to assigned_status sequence_status sequence_order expected_closure_date
  ticket_expected_close_date`

export const ticketCalls: Calls = {
  'GET tickets/:id': (call) => ({ data: whole(call, visibleRow(call, tickets, call.path.id)) }),
  'POST tickets': (call) => {
    const parent = call.records.get('tickets', sentTicket(call).parent_ticket_id)
    const table = parent && isTicketPerson(call, parent) ? daily : tickets
    const { id, tkt_id } = addRow(call, table, call.body)
    const row = call.records.update('tickets', id, { tkt_id: tkt_id || nextNumber(call) })
    noted(call, row)
    return { data: { id, tkt_id: row.tkt_id } }
  },
  'PUT tickets/:id': (call) => {
    const { id } = call.path
    const table = isTicketPerson(call, visibleRow(call, tickets, id)) ? daily : tickets
    const row = noted(call, changeRow(call, table, id, call.body))
    return { data: { id: row.id, tkt_id: row.tkt_id, assigned_to: row.assigned_to ?? null } }
  },
  // Parts that are sent with a new ticket contain its number, but not its id.
  'POST ticket_allocation': (call) => {
    const fields = readFields(parts, call.body)
    const ticket_id = fields.ticket_id ?? ticketOf(call.records, fields.ticket_no)?.id
    return { data: present(call.records, parts, addRow(call, parts, { ...fields, ticket_id })) }
  },
  // Lists tickets that a user raised, is assigned to or is in charge of. Administrators can see all.
  'GET getTickets/filter': (call) => {
    const { query, user, records } = call
    const person = userBelow(call, query.one('user_id'))
    const all = query.one('admin_flag') === 'admin_flag' && user.administrator
    const since = chosen('from_date', query.list('from_date'))[0] ?? ''
    const until = chosen('to_date', query.list('to_date'))[0] ?? '9999'
    const statuses = query.list('status')
    const withOpen = query.one('openStatus') === 'get_open'
    const found = visibleRows(call, tickets).filter((row) => {
      const day = String(row.raised_date ?? '').slice(0, 10)
      return (
        hasStatus(row, statuses, withOpen) &&
        day >= since &&
        day <= until &&
        (all || isTicketPerson(call, row, person))
      )
    })
    const listed = filterRows(records, tickets, found, query, readKeys('entity_id'))
    return { data: listed.map(presenter(records, tickets, LISTED)) }
  },

  // Counts the unfinished parts of each candidate, except in tickets that need no more work.
  'GET least_person_intckt': ({ query, records }) => {
    const open = records
      .where('ticket_allocation', { active: true })
      .filter(
        ({ status, ticket_id }) =>
          status !== 'completed' && !DONE.has(records.get('tickets', ticket_id)?.ticket_status),
      )
    return {
      data: toIds(query.list('assigned_to')).map((assigned_to) => ({
        assigned_to,
        count: open.filter((row) => same(row.assigned_to, assigned_to)).length,
      })),
    }
  },

  'GET get_total/ticket_allocation': list('ticket_allocation', {
    ...allocations,
    answers: `ticket_no status task description dependent_on ${PART}`,
  }),
  'GET get_completed/ticket_allocation': list('ticket_allocation', {
    ...allocations,
    where: { status: 'completed' },
    answers: '',
  }),
  // Returns only what a copy of the ticket needs.
  'GET allocation_ticket/by_ticket_no': list('ticket_allocation', { ...allocations, answers: PART }),
  // Returns the first part that is not completed, in the order set for them.
  'GET current_assignee/ticket_allocation': (call) => {
    const { data } = list('ticket_allocation', allocations)(call) as { data: Row[] }
    const open = data.filter(({ status }) => status !== 'completed')
    const turn = ({ sequence_order }: Row) => Number(sequence_order ?? 0)
    return {
      data: open
        .toSorted((a, b) => turn(a) - turn(b) || a.id - b.id)
        .slice(0, 1)
        .map(({ assigned_to }) => ({ assigned_to })),
    }
  },
}

/**
 * Whether a ticket has one of these statuses. "status" stands for any of them. Open tickets have none, and
 * only match `withOpen`. An empty list matches every ticket.
 */
export const hasStatus = ({ ticket_status }: Row, statuses: readonly string[], withOpen: boolean) =>
  !statuses.length ||
  (ticket_status ? ['status', String(ticket_status)].some((status) => statuses.includes(status)) : withOpen)

const ticketOf = (records: Records, tkt_id: unknown) =>
  tkt_id ? records.where('tickets', { tkt_id })[0] : undefined

const sentTicket = ({ body }: Call) => (body.ticket ?? body) as Record<string, unknown>

const whole = ({ records }: Call, row: Row) => presenter(records, tickets, WHOLE)(row)

/** Whether a user, by default the signed-in one, raised a ticket, is assigned to it or is in charge of it. */
export function isTicketPerson({ records, user }: Call, ticket: Row, person = user.id) {
  const service = records.get('service', ticket.service_id)
  const people = [ticket.raised_by, ticket.person_incharge, ticket.assigned_to, service?.person_incharge]
  return people.some((ids) => toIds(ids).includes(person))
}

/** Returns the next ticket number. A copy has the number of its ticket with a letter added. */
function nextNumber({ records }: Call) {
  const numbers = records.all('tickets').map(({ tkt_id }) => Number(String(tkt_id ?? '').split('-')[1]) || 0)
  return `TKT-${Math.max(1000, ...numbers) + 1}`
}

/** Sends the email and writes the history entry that the request asks for. */
function noted({ records, query, user }: Call, ticket: Row): Row {
  const history_status = EVENTS[query.one('history_type') ?? '']
  // The token already identifies the user.
  query.passOver('loggedId', 'assign_flag', 'hold_flag', 'reopen_flag')
  if (query.one('mail_flag') === 'true') {
    const people = toIds(ticket.assigned_to).length ? ticket.assigned_to : ticket.person_incharge
    const readers = [...new Set([...toIds(ticket.raised_by), ...toIds(people)])].filter(
      (id) => !same(id, user.id),
    )
    const to = readers.flatMap((id) => records.get('users', id)?.email ?? [])
    const kind = history_status?.toLowerCase().replaceAll(' ', '_') ?? 'ticket'
    writeMail(records, { kind, to, parameters: { ticket: ticket.tkt_id }, record: ticket.id })
  }
  if (history_status) {
    const { id, inserted_at: _, updated_at: __, ...snapshot } = ticket
    records.insert('ticket_history', { ...snapshot, ticket_id: id, history_status, created_by: user.id })
  }
  return ticket
}
