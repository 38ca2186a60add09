/*
 * Offers the tickets of the session's entity for choice, by giving the shared record list a path
 * and a row mapping.
 */
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'

interface ListedTicket {
  id: number
  tkt_id: string
  service: string | null
}

/** Loads all tickets as options, with their number and service. */
export const useTicketChoice = () =>
  useRecordList<NamedRecord, ListedTicket>(path`/tickets?entity_id=${session.text('ENTITY_ID')}`, {
    // A null or empty service is dropped before joining, so no trailing space remains.
    toRow: ({ id, tkt_id, service }) => ({ id, name: [tkt_id, service].filter(Boolean).join(' ') }),
  })
