import type { Id } from '@/kit/values/ids'

interface Choice {
  /** The users selected in the filters. */
  users: readonly Id[]
  departments: readonly Id[]
  /** All active users of the chosen departments. */
  members: readonly Id[]
}

/** Returns the users whose figures are needed, or null for the user's own reporting group. */
export function peopleAsked({ users, departments, members }: Choice): readonly Id[] | null {
  if (users.length) return users
  return departments.length && members.length ? members : null
}
