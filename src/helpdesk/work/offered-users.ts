import type { NamedRecord } from '@/frame/requests/record-list'
import { sameId, toIds, type Id } from '@/kit/values/ids'

interface Service {
  person_incharge: Id[] | null
  secondary_users: Id[] | null
}

/**
 * Returns who can get a ticket, if they are in the chosen departments: the persons in charge of the service,
 * its secondary users, and the persons in charge of the ticket. The raiser is left out, except as a person in
 * charge with `raiserInCharge`.
 */
export function offeredUsers(
  { person_incharge, secondary_users }: Service,
  inDepartments: readonly NamedRecord[],
  ticket: { raised_by: Id; person_incharge?: Id[] | null },
  raiserInCharge: boolean,
): NamedRecord[] {
  const isRaiser = (id: Id) => sameId(id, ticket.raised_by)
  const inCharge = (ids: unknown) => toIds(ids).filter((id) => raiserInCharge || !isRaiser(id))
  const others = toIds(secondary_users).filter((id) => !isRaiser(id))
  const found = [...inCharge(person_incharge), ...others, ...inCharge(ticket.person_incharge)].flatMap(
    (id) => inDepartments.find((user) => sameId(user.id, id)) ?? [],
  )
  return [...new Set(found)]
}
