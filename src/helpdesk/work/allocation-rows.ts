import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { rowsOrNone } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import type { Allocation } from '../tickets/ticket'
import { addAllocation, changeAllocation } from '../tickets/ticket-writes'

type NewAllocation = Omit<Allocation, 'id'>

/** Loads the active parts of a ticket by its number. */
export function activeRows(ticket_no: string): Promise<Allocation[]> {
  const params = { ticket_no, entity: session.text('ENTITY_ID') }
  return rowsOrNone($tenant.get('get_total/ticket_allocation?active=true', { params }))
}

/** Loads the active parts of a ticket while checking that the user may still change it. */
export async function rowsIfAllowed(mover: { look(): Promise<void> }, ticket_no: string) {
  const reading = activeRows(ticket_no)
  // If the change is no longer allowed, that is the reason to show, not a failure to load the parts.
  reading.catch(() => undefined)
  await mover.look()
  return reading
}

/** Loads whose turn it is if the assignees of a ticket work in a fixed order. */
export async function currentAssignee(ticket_no: string): Promise<Id | undefined> {
  const params = { ticket_no, entity_id: session.text('ENTITY_ID') }
  const [turn] = await rowsOrNone<Allocation>(
    $tenant.get('current_assignee/ticket_allocation?active=true', { params }),
  )
  return turn?.assigned_to
}

/** Returns a function that adds a part only once, even after retries. `former` holds the existing parts. */
export const allocationAdder = (former: readonly Allocation[] = []) =>
  createOnce({
    find: async (sent: NewAllocation) =>
      (await activeRows(sent.ticket_no)).filter(
        (row) =>
          sameId(row.assigned_to, sent.assigned_to) &&
          Number(row.sequence_order ?? 0) === Number(sent.sequence_order ?? 0),
      ),
    known: () => former,
    create: addAllocation,
    change: ({ id }, sent) => changeAllocation(id, sent),
  })
