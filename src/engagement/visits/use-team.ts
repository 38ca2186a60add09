/*
 * Reads the entity's users on the first call of `read`, keeps the signed-in user's team in
 * `people` and returns its ids. Later calls reuse them.
 */
import { shallowRef } from 'vue'
import { $tenant } from '@/frame/http'
import { getReportingTo } from '@/frame/team'
import { session } from '@/frame/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

interface TeamUser {
  id: Id
  name: string
  reporting_to_id: Id | null
}

/** The signed-in user with everyone below; read when it is first needed. */
export function useTeam() {
  const people = shallowRef<TeamUser[]>([])
  // Set only after a successful read, so a failed request is repeated by the next call.
  let ids: number[] | undefined

  async function read(): Promise<number[]> {
    if (ids) return ids
    const users = listOf<TeamUser>(
      await $tenant.get(path`users?active=true&entity_id=${session.text('ENTITY_ID')}`),
    )
    const team = getReportingTo(users, session.text('USER_ID'))
    // `includes` compares strictly, so an id such as '17' must become 17 to match.
    people.value = users.filter(({ id }) => team.includes(Number(id)))
    return (ids = team)
  }

  return { people, read }
}
