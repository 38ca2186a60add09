import { readActiveRecords } from '@/frame/requests/record-list'
import { toIds, type Id } from '@/kit/values/ids'
import { findService } from '../tickets/shared-ticket'
import type { ReadTicket } from '../tickets/ticket'
import { activeRows } from '../work/allocation-rows'

/** Returns the ticket with its people, which may be missing if it comes from a list. */
export async function withPeople(ticket: ReadTicket): Promise<ReadTicket> {
  const { person_incharge, assigned_to } = ticket
  return {
    ...ticket,
    person_incharge:
      person_incharge === undefined
        ? toIds((await findService(ticket.service_id))?.person_incharge)
        : person_incharge,
    assigned_to: assigned_to === undefined ? await assigneesOf(ticket) : assigned_to,
  }
}

/**
 * Returns the people who have a part of the ticket. Tickets from meetings may have no parts, so their
 * assignees are found by name.
 */
async function assigneesOf({ tkt_id, assignedto_list: names }: ReadTicket): Promise<Id[]> {
  if (!names?.length) return []
  const parts = await activeRows(tkt_id)
  if (parts.length) return parts.map(({ assigned_to }) => assigned_to)
  return (await readActiveRecords('users')).filter(({ name }) => names.includes(name)).map(({ id }) => id)
}
