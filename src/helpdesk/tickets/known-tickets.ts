import { session } from '@/frame/session/session'
import { sameValues, type Id } from '@/kit/values/ids'
import type { ReadTicket } from './ticket'
import { emptyToNull } from './empty-to-null'

export type SeenTicket = Partial<ReadTicket> & { id: Id }

/**
 * What the user has seen of each ticket in lists and cards, and has saved since. The pages of a ticket start
 * with this if the server does not return single tickets.
 */
const known = new Map<string, SeenTicket>()

const keyOf = (id: Id) => [session.text('domain'), session.text('USER_ID'), id].join(' ')

export const knownTicket = (id: Id) => known.get(keyOf(id))

/**
 * Returns a newer row, completed with fields that only an older one contains. The older row is ignored if the
 * status or the assignees have changed since.
 */
export function joined(older: SeenTicket | undefined, newer: SeenTicket): SeenTicket {
  const isMoved = (['ticket_status', 'assignedto_list'] as const).some(
    (mark) => older && mark in older && mark in newer && !sameValues(older, newer, mark),
  )
  return isMoved ? newer : { ...older, ...newer }
}

export const noteTicket = (ticket: SeenTicket) =>
  void known.set(keyOf(ticket.id), joined(knownTicket(ticket.id), emptyToNull(ticket)))

export const noteWrite = (ticket: SeenTicket) =>
  void known.set(keyOf(ticket.id), { ...knownTicket(ticket.id), ...ticket })
