import type { ReadTicket } from '../tickets/ticket'

/** The tickets in whose number, service, status or people a text occurs; "open" finds those without a status. */
export function findTickets<Row extends ReadTicket>(tickets: readonly Row[], text: string): readonly Row[] {
  const wanted = text.toLowerCase()
  if (!wanted) return tickets
  return tickets.filter(
    ({ tkt_id, service, ticket_status, raised_by_name, assignedto_list }) =>
      [tkt_id, service, ticket_status, raised_by_name, assignedto_list?.join(',')].some((value) =>
        value?.toLowerCase().includes(wanted),
      ) ||
      (!ticket_status && wanted === 'open'),
  )
}
