import { plainMarks } from '@/kit/values/alike'
import type { ReadTicket } from '../tickets/ticket'

/** The searchable text of each ticket. It is built once, not at every keystroke. */
const texts = new WeakMap<ReadTicket, string>()

function textOf(ticket: ReadTicket): string {
  const known = texts.get(ticket)
  if (known !== undefined) return known
  const { tkt_id, service, service_category, description, ticket_status, raised_by_name } = ticket
  const people = [raised_by_name, ticket.assignedto_list?.join(',')]
  const parts = [tkt_id, service, service_category, description, ticket_status, ...people]
  const text = plainMarks(parts.join('\n').toLowerCase())
  texts.set(ticket, text)
  return text
}

/**
 * Returns the tickets whose number, service, category, description, status or people contain the text. "open"
 * also finds those without a status.
 */
export function findTickets<Row extends ReadTicket>(tickets: readonly Row[], text: string): readonly Row[] {
  const wanted = plainMarks(text.toLowerCase())
  if (!wanted) return tickets
  return tickets.filter(
    (ticket) => textOf(ticket).includes(wanted) || (!ticket.ticket_status && wanted === 'open'),
  )
}
