import { knownLeavers } from '@/approvals/leavers'
import { readOnce } from '@/kit/requests/read-once'
import type { Id } from '@/kit/values/ids'

/** Returns the ids of those people who have left, as text. */
export type LeaverCheck = (people: readonly Id[]) => Promise<ReadonlySet<string>>

/**
 * Returns a function that finds out who has left, because no one could close their work. It only asks the
 * server about people who are not among the `active` users, and only once.
 */
export function leaverCheck(active: () => Iterable<Id>): LeaverCheck {
  const read = readOnce(knownLeavers)
  return async (people) => {
    const present = new Set(Array.from(active(), String))
    const missing = people.map(String).filter((id) => !present.has(id))
    if (!missing.length) return new Set()
    const left = await read()
    return new Set(missing.filter((id) => left.has(id)))
  }
}

/** Returns the message if work has been saved, but all its assignees have left. */
export const allLeft = (after: string) =>
  `${after}, but no one has the work, because all assignees have left. Assign someone else.`
