import { sameId, type Id } from '@/kit/values/ids'
import { isOff, isOn } from '@/kit/values/switches'
import type { Allocation } from '../tickets/ticket'

/** Who has to finish before a ticket is done: whoever is first, everybody, or nobody in particular. */
export type Finish = 'anyone' | 'all' | 'atOnce'

export type Mode = 'plain' | 'sequence' | 'tasks'

/** How a ticket was handed out, as the first of its parts says. */
export function modeOf([first]: readonly Allocation[]): Mode {
  if (isOn(first?.sequence_status)) return 'sequence'
  return first?.task ? 'tasks' : 'plain'
}

/** Parts that were written when the ticket was raised carry no rule: the first who closes ends the ticket. */
export function finishOf(rows: readonly Allocation[]): Finish {
  const [first] = rows
  if (!first || isOff(first.assigned_status)) return 'anyone'
  return isOn(first.assigned_status) || modeOf(rows) !== 'plain' ? 'all' : 'atOnce'
}

/** Whether a ticket is done once so many of its parts are. */
export const isDone = (rows: readonly Allocation[], completed: number) =>
  finishOf(rows) !== 'all' || completed === rows.length

/** In a fixed order only the one whose turn it is may finish. */
export const isTurnOf = (rows: readonly Allocation[], current: Id | undefined, user: Id) =>
  current === undefined ||
  modeOf(rows) !== 'sequence' ||
  !isOn(rows[0]?.assigned_status) ||
  sameId(current, user)

export const ownPart = (rows: readonly Allocation[], user: Id) =>
  rows.find((row) => sameId(row.assigned_to, user))

/** Who has finished a part waits for the others; once nobody is left to wait for, the ticket itself has to be closed. */
export const waitsForOthers = (rows: readonly Allocation[], user: Id) =>
  ownPart(rows, user)?.status === 'completed' &&
  !isDone(rows, rows.filter(({ status }) => status === 'completed').length)
