import { computed, shallowRef } from 'vue'
import { listOf } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import { readOnce } from '@/kit/requests/read-once'
import type { Id } from '@/kit/values/ids'
import { $tenant } from '../requests/http'
import { session } from '../session/session'
import { asFormer } from './former'
import { getReportingTo } from './team'

interface TeamUser {
  id: Id
  name: string
  reporting_to_id: Id | null
  department_name?: string | null
}

/**
 * Returns the signed-in user's team: the user and everyone below them, in this entity or in all. It is loaded
 * when `read` is first called, which returns the ids. `withFormer` adds those who have left to them, because
 * their records are still there. `ids` only contains active people.
 */
export function useTeam({ everywhere = false, withFormer = false } = {}) {
  const people = shallowRef<TeamUser[]>([])
  const former = shallowRef<TeamUser[]>([])
  const ids = shallowRef<number[]>([])
  const entity = everywhere ? {} : { entity_id: session.text('ENTITY_ID') }

  const readUsers = async (active: boolean) =>
    listOf<TeamUser>(await $tenant.get('users', { params: { active, ...entity } }))
  const teamIn = (users: TeamUser[]) => getReportingTo(users, session.text('USER_ID'))

  const read = readOnce(async () => {
    const [users, others] = await Promise.all([
      readUsers(true),
      withFormer ? foundOrNone(readUsers(false)) : [],
    ])
    // The response may contain active people, too.
    const active = new Set(users.map(({ id }) => Number(id)))
    const left = others.filter(({ id }) => !active.has(Number(id)))
    ids.value = teamIn(users)
    const team = new Set(ids.value)
    people.value = users.filter(({ id }) => team.has(Number(id)))
    const all = new Set(teamIn([...users, ...left]))
    former.value = left.filter(({ id }) => all.has(Number(id)))
    return [...ids.value, ...former.value.map(({ id }) => Number(id))]
  })

  /** The options for pick lists. */
  const choices = computed(() => [...people.value, ...former.value.map(asFormer)])

  return { people, former, choices, ids, read }
}
