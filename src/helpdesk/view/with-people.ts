import { toIds } from '@/kit/values/ids'
import { readService } from '../tickets/shared-ticket'
import type { ReadTicket } from '../tickets/ticket'
import { activeRows } from '../work/allocation-rows'

/** The ticket with its people. A row of a list can leave them out: then they are those of its service and of its parts. */
export async function withPeople(ticket: ReadTicket): Promise<ReadTicket> {
  const { service_id, tkt_id, person_incharge, assigned_to } = ticket
  return {
    ...ticket,
    person_incharge:
      person_incharge === undefined
        ? toIds((await readService(service_id)).person_incharge)
        : person_incharge,
    assigned_to:
      assigned_to === undefined ? (await activeRows(tkt_id)).map((part) => part.assigned_to) : assigned_to,
  }
}
