import { readActiveRecords } from '@/frame/requests/record-list'
import { toIds, type Id } from '@/kit/values/ids'
import { readService } from '../tickets/shared-ticket'
import type { ReadTicket } from '../tickets/ticket'
import { activeRows } from '../work/allocation-rows'

/** The ticket with its people, whom a row of a list can leave out. */
export async function withPeople(ticket: ReadTicket): Promise<ReadTicket> {
  const { person_incharge, assigned_to } = ticket
  return {
    ...ticket,
    person_incharge:
      person_incharge === undefined
        ? toIds((await readService(ticket.service_id)).person_incharge)
        : person_incharge,
    assigned_to: assigned_to === undefined ? await assigneesOf(ticket) : assigned_to,
  }
}

/** Whoever has a part of it; what comes from a meeting has no parts, and only names tell its people. */
async function assigneesOf({ tkt_id, assignedto_list: names }: ReadTicket): Promise<Id[]> {
  if (!names?.length) return []
  const parts = await activeRows(tkt_id)
  if (parts.length) return parts.map(({ assigned_to }) => assigned_to)
  return (await readActiveRecords('users')).filter(({ name }) => names.includes(name)).map(({ id }) => id)
}
