import type { NamedRecord } from '@/frame/requests/record-list'
import { sameId, type Id } from '@/kit/values/ids'

interface Service {
  person_incharge: Id[] | null
  secondary_users: Id[] | null
}

/**
 * Returns who can get a ticket: the service's persons in charge, then its secondary users, if they are in the
 * chosen departments. The raiser is left out, except as a person in charge with `raiserInCharge`.
 */
export function offeredUsers(
  { person_incharge, secondary_users }: Service,
  inDepartments: readonly NamedRecord[],
  raiser: Id,
  raiserInCharge: boolean,
): NamedRecord[] {
  const inCharge = (person_incharge ?? []).filter((id) => raiserInCharge || !sameId(id, raiser))
  const others = (secondary_users ?? []).filter((id) => !sameId(id, raiser))
  const found = [...inCharge, ...others].flatMap(
    (id) => inDepartments.find((user) => sameId(user.id, id)) ?? [],
  )
  return [...new Set(found)]
}
