import { sameId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { Allocation, ReadTicket } from '../tickets/ticket'
import { waitsForOthers } from '../work/closing-rule'

/**
 * Whether the user may finish their part now. In a fixed order, only the current assignee may. Otherwise, a
 * user who has already finished waits for the others.
 */
export function showClosedBtn(
  ticket: Pick<ReadTicket, 'ticket_status'>,
  rows: readonly Allocation[],
  current: Id | undefined,
  user: Id,
): boolean {
  const [first] = rows
  if (!first) return true
  if (current !== undefined && isOn(first.sequence_status) && isOn(first.assigned_status))
    return sameId(current, user)
  if (ticket.ticket_status !== 'Assigned' && ticket.ticket_status !== 'In progress') return true
  return !waitsForOthers(rows, user)
}
