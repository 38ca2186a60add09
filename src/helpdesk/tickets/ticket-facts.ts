import { readTimeStamp, STORED_MOMENT } from '@/kit/values/dates'
import type { ReadTicket } from './ticket'

const capitals = (text: string | null | undefined) => text?.toUpperCase()

/** What a ticket is about, as its pane and its own page show it; what could not be read is left out. */
export const ticketFacts = (ticket: ReadTicket) => [
  { label: 'Ticket no', text: capitals(ticket.tkt_id) },
  { label: 'Service', text: capitals(ticket.service) },
  { label: 'Service Category', text: capitals(ticket.service_category) },
  ...(ticket.department === undefined ? [] : [{ label: 'Department', text: capitals(ticket.department) }]),
  { label: 'Status', text: capitals(ticket.ticket_status || 'Open') },
  { label: 'Raised date', text: capitals(ticket.raised_date) },
  { label: 'Expected Closure Date', text: readTimeStamp(ticket.excepted_close_date)?.format(STORED_MOMENT) },
  ...(ticket.sla === undefined ? [] : [{ label: 'Sla', text: ticket.sla }]),
  ...(ticket.assigned_to?.length ? [{ label: 'Assigned To', text: ticket.assignedto_list?.join(', ') }] : []),
  ...(ticket.description ? [{ label: 'Description', text: ticket.description, long: true }] : []),
]
