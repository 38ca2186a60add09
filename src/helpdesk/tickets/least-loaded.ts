import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { rowsOrNone } from '@/kit/requests/list-of'
import { now } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { allocationAdder } from '../work/allocation-rows'
import type { Ticket } from './ticket'
import { changeTicket, updateTicketHistory } from './ticket-writes'

interface Load {
  assigned_to: Id
  count: number
}

/**
 * Returns the candidates with the fewest tickets, or all of them if `loads` is empty. Those missing in
 * `loads` get no new ticket, but are the first to get an edited one.
 */
export function leastLoaded(candidates: readonly Id[], loads: readonly Load[], edited: boolean): Id[] {
  if (!loads.length) return [...candidates]
  if (edited && loads.length < candidates.length)
    return candidates.filter((id) => !loads.some(({ assigned_to }) => sameId(assigned_to, id)))
  const least = Math.min(...loads.map(({ count }) => Number(count)))
  return loads.filter(({ count }) => Number(count) === least).map(({ assigned_to }) => assigned_to)
}

type AssignedTicket = Pick<Ticket, 'id' | 'raised_date' | 'description'>

/**
 * Returns a function that assigns a ticket to the candidates with the fewest tickets. Retries only add
 * missing allocations.
 */
export function leastLoadedAssigner(ticket: AssignedTicket, candidates: readonly Id[], edited = false) {
  let parts: (() => Promise<unknown>)[] | undefined

  async function choose() {
    const loads = candidates.length
      ? await rowsOrNone<Load>($tenant.get('least_person_intckt', { params: { assigned_to: candidates } }))
      : []
    const chosen = leastLoaded(candidates, loads, edited)
    const { tkt_id, assigned_to } = await changeTicket('changed', ticket.id, {
      assigned_to: chosen,
      ticket_status: 'Assigned',
      ...(chosen.length ? { assigned_date: now() } : {}),
    })
    const { description } = ticket
    if (chosen.length)
      updateTicketHistory(
        'Ticket Assigned Automatically',
        { ...ticket, tkt_id },
        { description, assigned_to: chosen },
      )
    else
      global_push_toast(
        'warning',
        `${tkt_id} was not assigned, because its service has no available assignee. A person in charge can assign it.`,
      )
    return (assigned_to ?? []).map((id) => {
      const add = allocationAdder()
      return () => add({ ticket_no: tkt_id, assigned_to: id, entity: session.text('ENTITY_ID') })
    })
  }

  return async function assign(): Promise<void> {
    parts ??= await choose()
    for (const add of parts) await add()
  }
}
