import { $api } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { listOf } from '@/kit/requests/list-of'
import { isBlank, sameId, type Id } from '@/kit/values/ids'

type MaybeId = Id | null | undefined

const readUsers = (active: boolean) => $api.get(`users?active=${active}`).then(listOf<NamedRecord>, () => [])

/** Loads the names of users, including former ones, and returns a function that finds them. */
export async function readNameOf(ids: readonly MaybeId[]): Promise<(id: MaybeId) => string | undefined> {
  const active = await readUsers(true)
  const findIn = (users: readonly NamedRecord[], id: MaybeId) =>
    isBlank(id) ? undefined : users.find((user) => sameId(user.id, id))
  const misses = ids.some((id) => !isBlank(id) && !findIn(active, id))
  const users = misses ? [...active, ...(await readUsers(false))] : active
  return (id) => findIn(users, id)?.name
}

/** Returns the names of users. Leaves out those who are not found. */
export async function readNames(ids: readonly MaybeId[]): Promise<string[]> {
  const nameOf = await readNameOf(ids)
  return ids.flatMap((id) => nameOf(id) ?? [])
}
