import { readTimeStamp, shownDate, shownMoment, STORED_MOMENT } from '@/kit/values/dates'
import { durationText } from '@/kit/values/time-of-day'
import type { ReadTicket } from './ticket'

const capitals = (text: string | null | undefined) => text?.toUpperCase()

/** The ticket's own page formats dates and durations. The pane beside a list of work shows them as saved. */
const FORMS = {
  page: { day: shownDate, moment: shownMoment, span: durationText },
  pane: {
    day: capitals,
    moment: (stored: string | null | undefined) => readTimeStamp(stored)?.format(STORED_MOMENT),
    span: (stored: string | null | undefined) => stored,
  },
}

/**
 * Returns the facts about a ticket. Facts that could not be loaded are left out, as is an empty description.
 */
export const ticketFacts = (ticket: ReadTicket, place: keyof typeof FORMS) => {
  const { day, moment, span } = FORMS[place]
  return [
    { label: 'Ticket no', text: capitals(ticket.tkt_id) },
    { label: 'Service', text: capitals(ticket.service) },
    { label: 'Service Category', text: capitals(ticket.service_category) },
    ...(ticket.department === undefined ? [] : [{ label: 'Department', text: capitals(ticket.department) }]),
    { label: 'Status', text: capitals(ticket.ticket_status || 'Open') },
    { label: 'Raised date', text: day(ticket.raised_date) },
    ...(place === 'page' && ticket.excepted_response_date
      ? [{ label: 'Expected Response Date', text: moment(ticket.excepted_response_date) }]
      : []),
    { label: 'Expected Closure Date', text: moment(ticket.excepted_close_date) },
    ...(ticket.sla === undefined ? [] : [{ label: 'Sla', text: span(ticket.sla) }]),
    ...(ticket.assigned_to?.length || ticket.assignedto_list?.length
      ? [{ label: 'Assigned To', text: ticket.assignedto_list?.join(', ') }]
      : []),
    ...(ticket.description ? [{ label: 'Description', text: ticket.description, long: true }] : []),
  ]
}
