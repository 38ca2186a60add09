import type { Id } from '@/kit/values/ids'

interface Choice {
  /** The users chosen one by one. */
  users: readonly Id[]
  departments: readonly Id[]
  /** All active users of the chosen departments. */
  members: readonly Id[]
}

/** Whose figures are asked for; null when nobody was chosen, which means the user's own reporting group. */
export function peopleAsked({ users, departments, members }: Choice): readonly Id[] | null {
  if (users.length) return users
  return departments.length && members.length ? members : null
}
