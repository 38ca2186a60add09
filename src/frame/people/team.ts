import { sameId, type Id } from '@/kit/values/ids'

interface TeamMember {
  id: Id
  reporting_to_id: Id | null
}

/** Returns the ids of a user and of everyone below them, level by level. Reporting lines may be circular. */
export function getReportingTo(users: TeamMember[], userId: Id): number[] {
  const user = Number(userId)
  const first = users.filter(
    (member) => Number(member.id) === user || Number(member.reporting_to_id) === user,
  )
  // The user belongs to the team even if the list does not contain them.
  const team = new Set([...first.map(({ id }) => Number(id)), user])
  return [...addEveryoneBelow(team, users, 'reporting_to_id')]
}

/**
 * Returns everyone below a person, in the order of the list. `head` names the field with a manager's id. In a
 * circular reporting line, this includes the person.
 */
export function peopleBelow<Person extends { id: Id }>(
  people: readonly Person[],
  id: Id,
  head: keyof Person & string,
): Person[] {
  const reportees = people.filter((person) => sameId(person[head] as Id | null, id))
  const below = addEveryoneBelow(new Set(reportees.map((person) => Number(person.id))), people, head)
  return people.filter((person) => below.has(Number(person.id)))
}

function addEveryoneBelow<Person extends { id: Id }>(
  team: Set<number>,
  people: readonly Person[],
  head: keyof Person & string,
): Set<number> {
  const members = people.map((person) => ({ id: Number(person.id), head: Number(person[head]) }))
  let known: number
  do {
    known = team.size
    const below = members.filter((member) => team.has(member.head))
    below.forEach((member) => team.add(member.id))
  } while (team.size > known)
  return team
}
