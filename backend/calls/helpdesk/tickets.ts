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

const tickets = findTable('tickets')
const parts = findTable('ticket_allocation')
const allocations = { by: 'active ticket_no entity_id' }

/** A ticket is the daily work of its people, whatever their roles say about the list of tickets. */
const daily = unguarded(tickets)

/** What a write that names an event is called in the ticket's history. */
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

/** A ticket with its files and with the names that people read. */
export const WHOLE = [...tickets.record, ...Object.keys(tickets.names ?? {})]
const LISTED =
  words(`tkt_id raised_date raised_by raised_by_name description service_category service service_id
  ticket_status excepted_close_date assignedto_list`)
const PART = words(`assigned_to assigned_status sequence_status sequence_order expected_closure_date
  ticket_expected_close_date`)

const MAILED = ['mail_flag', 'assign_flag', 'hold_flag', 'reopen_flag']

export const ticketCalls: Calls = {
  'GET tickets/:id': (call) => ({ data: whole(call, visibleRow(call, tickets, call.path.id)) }),
  'POST tickets': (call) => {
    const parent = call.records.get('tickets', sentTicket(call).parent_ticket_id)
    const table = parent && isTicketPerson(call, parent) ? daily : tickets
    const { id, tkt_id } = addRow(call, table, call.body)
    const row = call.records.update('tickets', id, { tkt_id: tkt_id || nextNumber(call) })
    return { data: whole(call, noted(call, row)) }
  },
  'PUT tickets/:id': (call) => {
    const { id } = call.path
    const table = isTicketPerson(call, visibleRow(call, tickets, id)) ? daily : tickets
    return { data: whole(call, noted(call, changeRow(call, table, id, call.body))) }
  },
  // Parts that come with a new ticket name it by its number alone.
  'POST ticket_allocation': (call) => {
    const fields = readFields(parts, call.body)
    const ticket_id = fields.ticket_id ?? ticketOf(call.records, fields.ticket_no)?.id
    return { data: present(call.records, parts, addRow(call, parts, { ...fields, ticket_id })) }
  },
  // The tickets that the user raised, has or is in charge of; administrators may ask for all.
  'GET getTickets/filter': (call) => {
    const { query, user, records } = call
    const all = query.one('admin_flag') === 'admin_flag' && user.administrator
    const since = chosen('from_date', query.list('from_date'))[0] ?? ''
    const until = chosen('to_date', query.list('to_date'))[0] ?? '9999'
    const statuses = query.list('status')
    const withOpen = query.one('openStatus') === 'get_open'
    query.passOver('user_id')
    const found = visibleRows(call, tickets).filter((row) => {
      const day = String(row.raised_date ?? '').slice(0, 10)
      return (
        hasStatus(row, statuses, withOpen) &&
        day >= since &&
        day <= until &&
        (all || isTicketPerson(call, row))
      )
    })
    const listed = filterRows(records, tickets, found, query, readKeys('entity_id'))
    return { data: listed.map(presenter(records, tickets, LISTED)) }
  },

  // How many tickets each candidate still has to finish; who has none is not listed.
  'GET least_person_intckt': ({ query, records }) => {
    const open = records
      .where('ticket_allocation', { active: true })
      .filter(({ status }) => status !== 'completed')
    const loads = toIds(query.list('assigned_to')).map((assigned_to) => ({
      assigned_to,
      count: open.filter((row) => same(row.assigned_to, assigned_to)).length,
    }))
    return { data: loads.filter(({ count }) => count) }
  },

  'GET get_total/ticket_allocation': list('ticket_allocation', allocations),
  'GET get_completed/ticket_allocation': list('ticket_allocation', {
    ...allocations,
    where: { status: 'completed' },
  }),
  // Only what a copy of the ticket takes over.
  'GET allocation_ticket/by_ticket_no': (call) => {
    const { data } = list('ticket_allocation', allocations)(call) as { data: Row[] }
    return { data: data.map((row) => Object.fromEntries(PART.map((name) => [name, row[name]]))) }
  },
  // Whose turn it is: in a fixed order the first who has not finished.
  'GET current_assignee/ticket_allocation': (call) => {
    const { data } = list('ticket_allocation', allocations)(call) as { data: Row[] }
    const open = data.filter(({ status }) => status !== 'completed')
    const turn = ({ sequence_order }: Row) => Number(sequence_order ?? 0)
    return { data: open.toSorted((a, b) => turn(a) - turn(b) || a.id - b.id).slice(0, 1) }
  },
}

/**
 * Whether a ticket has one of the statuses asked for. The word "status" stands for all but open: who wants those too says so
 * by itself. A question that names no status at all is not about it.
 */
export const hasStatus = ({ ticket_status }: Row, statuses: readonly string[], withOpen: boolean) =>
  !statuses.length ||
  (ticket_status ? ['status', String(ticket_status)].some((status) => statuses.includes(status)) : withOpen)

const ticketOf = (records: Records, tkt_id: unknown) =>
  tkt_id ? records.where('tickets', { tkt_id })[0] : undefined

const sentTicket = ({ body }: Call) => (body.ticket ?? body) as Record<string, unknown>

const whole = ({ records }: Call, row: Row) => presenter(records, tickets, WHOLE)(row)

/** Whether the user has raised a ticket, has it, or is in charge of it. */
export function isTicketPerson({ records, user }: Call, ticket: Row) {
  const service = records.get('service', ticket.service_id)
  const people = [ticket.raised_by, ticket.person_incharge, ticket.assigned_to, service?.person_incharge]
  return people.some((ids) => toIds(ids).includes(user.id))
}

/** Copies keep the number of their ticket and get a letter behind it. */
function nextNumber({ records }: Call) {
  const numbers = records.all('tickets').map(({ tkt_id }) => Number(String(tkt_id ?? '').split('-')[1]) || 0)
  return `TKT-${Math.max(1000, ...numbers) + 1}`
}

/** Writes the mail and the line of history for which the request asks. */
function noted({ records, query, user }: Call, ticket: Row): Row {
  const history_status = EVENTS[query.one('history_type') ?? '']
  // The token says who writes.
  query.passOver('loggedId', ...MAILED)
  if (MAILED.some((flag) => query.one(flag) === 'true')) {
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
