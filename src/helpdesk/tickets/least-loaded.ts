import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { listOf } from '@/kit/requests/list-of'
import { sendAll } from '@/kit/requests/requests'
import { sameId, type Id } from '@/kit/values/ids'
import { addAllocation, changeTicket } from './ticket-writes'

interface Load {
  assigned_to: Id
  count: number
}

/**
 * Those who get a ticket by themselves: whoever has the fewest, several when they have equally few. Who is missing in
 * the answer gets none of a new ticket, but is the first to get one that was edited.
 */
export function leastLoaded(candidates: readonly Id[], loads: readonly Load[], edited: boolean): Id[] {
  if (!loads.length) return [...candidates]
  if (edited && loads.length < candidates.length)
    return candidates.filter((id) => !loads.some(({ assigned_to }) => sameId(assigned_to, id)))
  const least = Math.min(...loads.map(({ count }) => Number(count)))
  return loads.filter(({ count }) => Number(count) === least).map(({ assigned_to }) => assigned_to)
}

/** Assigns a ticket by the load of its candidates. */
export async function assignLeastLoaded(
  ticket: Id,
  candidates: readonly Id[],
  edited = false,
): Promise<void> {
  const loads = await $tenant.get('least_person_intckt', { params: { assigned_to: candidates } })
  const assigned_to = leastLoaded(candidates, listOf<Load>(loads), edited)
  const changed = await changeTicket('changed', ticket, { assigned_to, ticket_status: 'Assigned' })
  const { failed } = await sendAll(changed.assigned_to ?? [], (id) =>
    addAllocation({ ticket_no: changed.tkt_id, assigned_to: id, entity: session.text('ENTITY_ID') }),
  )
  if (failed.length) throw failed[0]!.error
}
