import { $api } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { listOf } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'

/** Returns the names of active users. Leaves out those who are not found. */
export async function readNames(ids: readonly (Id | null | undefined)[]): Promise<string[]> {
  const users = await $api.get('users?active=true').then(listOf<NamedRecord>, () => [])
  return ids.flatMap((id) => users.find((user) => sameId(user.id, id))?.name ?? [])
}
