import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { answerOr } from '@/kit/requests/shared-record'
import { findService } from '../tickets/shared-ticket'
import { slaText } from '../tickets/sla-due'
import type { ReadTicket } from '../tickets/ticket'

/** Finds the department and the SLA to show if the ticket comes from a list that lacks them. */
export async function shownFacts(
  ticket: ReadTicket,
): Promise<Partial<Pick<ReadTicket, 'department' | 'sla'>>> {
  const [department, sla] = await Promise.all([
    ticket.department === undefined ? answerOr(undefined, () => departmentOf(ticket)) : ticket.department,
    ticket.sla === undefined ? answerOr(undefined, () => slaOf(ticket)) : ticket.sla,
  ])
  return { department, sla }
}

/** Returns the department from the report on tickets: it can differ from that of the service category. */
async function departmentOf({ id, tkt_id }: ReadTicket): Promise<string | undefined> {
  const params = {
    from_date: 'fromDate',
    to_date: 'toDate',
    ticket_id: [id],
    dept_id: 'dept',
    user_id: 'user_Id',
    ser_category: 'serviceCategory',
    entity_id: session.text('ENTITY_ID'),
  }
  const rows = await rowsOrNone<ReadTicket>($tenant.get('gettickets/getAllTickets/ageingFilter', { params }))
  return rows.find((row) => row.tkt_id === tkt_id)?.department
}

async function slaOf({ service_id }: ReadTicket): Promise<string | undefined> {
  const service = await findService(service_id)
  return service && slaText(service.sla_reslove_tme)
}
