import { shallowRef } from 'vue'
import { listOf } from '@/kit/requests/list-of'
import { readOnce } from '@/kit/requests/read-once'
import type { Id } from '@/kit/values/ids'
import { $tenant } from '../requests/http'
import { session } from '../session/session'
import { getReportingTo } from './team'

interface TeamUser {
  id: Id
  name: string
  reporting_to_id: Id | null
}

/** The signed-in user with everyone below, in this entity or in all; read when they are first needed. */
export function useTeam({ everywhere = false } = {}) {
  const people = shallowRef<TeamUser[]>([])
  const ids = shallowRef<number[]>([])
  const params = { active: true, ...(!everywhere && { entity_id: session.text('ENTITY_ID') }) }

  const read = readOnce(async () => {
    const users = listOf<TeamUser>(await $tenant.get('users', { params }))
    ids.value = getReportingTo(users, session.text('USER_ID'))
    const team = new Set(ids.value)
    people.value = users.filter(({ id }) => team.has(Number(id)))
    return ids.value
  })

  return { people, ids, read }
}
