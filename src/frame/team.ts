import type { Id } from '@/kit/values/ids'

interface TeamMember {
  id: Id
  reporting_to_id: Id | null
}

/** The ids of a user and of everyone below, level by level. Reporting lines that run in a circle end it. */
export function getReportingTo(users: TeamMember[], userId: Id): number[] {
  const user = Number(userId)
  const members = users.map(({ id, reporting_to_id: head }) => ({ id: Number(id), head: Number(head) }))
  const first = members.filter(({ id, head }) => id === user || head === user)
  // The user belongs to the team even when the list leaves him out.
  const team = new Set([...first.map(({ id }) => id), user])

  let known: number
  do {
    known = team.size
    const below = members.filter(({ head }) => team.has(head))
    below.forEach(({ id }) => team.add(id))
  } while (team.size > known)
  return [...team]
}
