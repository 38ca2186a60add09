import { sameId, type Id } from '@/kit/values/ids'
import { isOff, isOn } from '@/kit/values/switches'
import type { Allocation } from '../tickets/ticket'

/** When a ticket is done: once anyone has finished, once all have, or `atOnce`, without marking any part. */
export type Finish = 'anyone' | 'all' | 'atOnce'

export type Mode = 'plain' | 'sequence' | 'tasks'

/** What decides when a ticket is done. */
type Rule = Pick<Allocation, 'assigned_status' | 'sequence_status' | 'task'>

/** Returns how a ticket was assigned. Its first part shows this. */
export function modeOf([first]: readonly Rule[]): Mode {
  if (isOn(first?.sequence_status)) return 'sequence'
  return first?.task ? 'tasks' : 'plain'
}

/**
 * Returns when a ticket is done. Parts that were saved when the ticket was raised have no rule: the first
 * user to close it ends the ticket.
 */
export function finishOf(rows: readonly Rule[]): Finish {
  const [first] = rows
  if (!first || isOff(first.assigned_status)) return 'anyone'
  return isOn(first.assigned_status) || modeOf(rows) !== 'plain' ? 'all' : 'atOnce'
}

/** Whether a ticket is done with this number of completed parts. */
export const isDone = (rows: readonly Allocation[], completed: number) =>
  finishOf(rows) !== 'all' || completed === rows.length

/** Whether the user may finish now. In a fixed order, only the current assignee may. */
export const isTurnOf = (rows: readonly Allocation[], current: Id | undefined, user: Id) =>
  current === undefined ||
  modeOf(rows) !== 'sequence' ||
  !isOn(rows[0]?.assigned_status) ||
  sameId(current, user)

export const ownPart = (rows: readonly Allocation[], user: Id) =>
  rows.find((row) => sameId(row.assigned_to, user))

/**
 * Whether the user has finished and now waits for others. If there is no one to wait for, the ticket itself
 * still has to be closed.
 */
export const waitsForOthers = (rows: readonly Allocation[], user: Id) =>
  ownPart(rows, user)?.status === 'completed' &&
  !isDone(rows, rows.filter(({ status }) => status === 'completed').length)
