import { session } from '@/frame/session/session'
import { sameValues, type Id } from '@/kit/values/ids'
import type { ReadTicket } from './ticket'
import { emptyToNull } from './empty-to-null'

export type SeenTicket = Partial<ReadTicket> & { id: Id }

/**
 * What the user has seen of each ticket in lists and cards, and has saved since. The pages of a ticket start
 * with this if the server does not return single tickets.
 */
export const knownTickets = new Map<string, SeenTicket>()

const keyOf = (id: Id) => [session.text('domain'), session.text('USER_ID'), id].join(' ')

export const knownTicket = (id: Id) => knownTickets.get(keyOf(id))

/** Fields that stay the same when a ticket is assigned or gets another status. */
const LASTING: readonly string[] = [
  'service_category_id',
  'service_dept',
  'department_id',
  'department',
  'subdepartment_id',
  'subdepartment',
  'person_incharge',
  'file_details',
  'is_auto',
  'sla',
  'excepted_response_date',
  'parent_ticket_id',
] satisfies (keyof SeenTicket)[]

/**
 * Returns a newer row, completed with fields that only an older one contains. If the status or the assignees
 * have changed since, these are only the lasting fields. If the service has changed, the older row is ignored.
 */
function joined(older: SeenTicket | undefined, newer: SeenTicket): SeenTicket {
  if (!older) return newer
  const isChanged = (mark: keyof SeenTicket) =>
    older[mark] !== undefined && newer[mark] !== undefined && !sameValues(older, newer, mark)
  if (isChanged('service_id')) return newer
  const isMoved = isChanged('ticket_status') || isChanged('assignedto_list')
  // Without the names in the older row, no one can tell whether the assignees are still the same.
  const isUnsure = older.assignedto_list === undefined && newer.assignedto_list !== undefined
  const kept = Object.entries(older).filter(([field]) =>
    isMoved ? LASTING.includes(field) : field !== 'assigned_to' || !isUnsure,
  )
  return { ...Object.fromEntries(kept), ...newer }
}

export const noteTicket = (ticket: SeenTicket) =>
  void knownTickets.set(keyOf(ticket.id), joined(knownTicket(ticket.id), emptyToNull(ticket)))

export const noteNewTicket = (ticket: SeenTicket) => void knownTickets.set(keyOf(ticket.id), ticket)

/** Remembers a change that the user has saved, without the names of the previous assignees and department. */
export function noteWrite(sent: Partial<ReadTicket>, answer: SeenTicket) {
  const former = { ...knownTicket(answer.id) }
  if ('assigned_to' in sent) delete former.assignedto_list
  if ('department_id' in sent) delete former.department
  knownTickets.set(keyOf(answer.id), { ...former, ...sent, ...answer })
}
