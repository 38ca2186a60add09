import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { noteNewTicket, noteWrite } from './known-tickets'
import type { Allocation, Ticket } from './ticket'

/** The flags of each event. `mail_flag` sends an email, and `history_type` adds to the ticket's history. */
const events = {
  raised: { mail_flag: true, history_type: 'Raised' },
  raisedInMeeting: { mail_flag: true, assign_flag: true, history_type: 'Raised' },
  forwarded: { assign_flag: true, mail_flag: true, history_type: 'Assigned' },
  assigned: { assign_flag: true, history_type: 'Assigned' },
  reassigned: { assign_flag: true, history_type: 'Reassigned' },
  held: { hold_flag: true, history_type: 'Hold' },
  reopened: { reopen_flag: true, history_type: 'Reopened' },
  partFinished: { history_type: 'InProgress' },
  finished: { history_type: 'response' },
  judged: { history_type: 'closed' },
  /**
   * Neither email nor history: edits, cancelling, automatic assignment, and notes and files saved on closing.
   */
  changed: {},
}

export type TicketEvent = keyof typeof events

/** The events whose history entry names the signed-in user. */
const logged: TicketEvent[] = ['partFinished', 'finished', 'judged']

const queryOf = (event: TicketEvent) =>
  logged.includes(event) ? { ...events[event], loggedId: session.text('USER_ID') } : events[event]

interface Answer<T> {
  data: T
}

/** Saves a new ticket and returns its id and number. */
export async function createTicket(
  event: 'raised' | 'raisedInMeeting' | 'forwarded',
  ticket: Partial<Ticket>,
): Promise<Pick<Ticket, 'id' | 'tkt_id'>> {
  const { data } = await $tenant.post<Answer<Ticket>>('tickets', { ticket }, { params: queryOf(event) })
  noteNewTicket({ ...ticket, ...data.data })
  return data.data
}

/** Saves the given fields of a ticket. */
export async function changeTicket(event: TicketEvent, id: Id, ticket: Partial<Ticket>): Promise<Ticket> {
  const params = queryOf(event)
  const { data } = await $tenant.put<Answer<Ticket>>(path`tickets/${id}`, { ticket }, { params })
  noteWrite(ticket, { ...data.data, id })
  return data.data
}

/**
 * Adds an event to the history of a ticket, with the values that it has changed. The server only records the
 * events that are named in a request.
 */
export function updateTicketHistory(
  history_status: 'Ticket Edited' | 'Ticket Assigned Automatically' | 'Ticket Cancelled',
  { id, tkt_id, raised_date }: Pick<Ticket, 'id' | 'tkt_id'> & Partial<Ticket>,
  changed: Partial<Ticket>,
) {
  const ticket_history = {
    ticket_id: id,
    ...changed,
    raised_date: raised_date?.slice(0, 10) ?? '',
    history_status,
    created_by: session.text('USER_ID'),
    tkt_id,
    entity: session.text('ENTITY_ID'),
  }
  $tenant.post('ticket_history', { ticket_history }).catch((error) => logFailure('Ticket history', error))
}

export async function addAllocation(tickets_allocation: Omit<Allocation, 'id'>): Promise<Allocation> {
  const { data } = await $tenant.post<Answer<Allocation>>('ticket_allocation', { tickets_allocation })
  return data.data
}

export const changeAllocation = (id: Id, tickets_allocation: Partial<Allocation>) =>
  $tenant.put(path`ticket_allocation/${id}`, { tickets_allocation })
