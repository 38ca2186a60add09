import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/refusals'
import type { Id } from '@/kit/values/ids'

/** Kinds of record name the approvers of a level differently. */
type Approvers = Partial<Record<'users_id' | 'user_ids', Id[] | null>>
const NAMES = ['users_id', 'user_ids'] as const

/**
 * Levels without approvers who have left: a record would wait for them for good. A level of leavers alone keeps them, or
 * it would be passed by itself.
 */
export async function withoutLeavers<Level extends object>(levels: Level[]): Promise<Level[]> {
  if (!levels.length) return levels
  const users = await foundOrNone($api.get('/users', { params: { active: false } }).then(listOf<{ id: Id }>))
  const left = new Set(users.map(({ id }) => String(id)))

  return levels.map((level) => {
    const staying = NAMES.flatMap((name) => {
      const approvers = ((level as Approvers)[name] ?? []).filter((id) => !left.has(String(id)))
      return approvers.length ? [[name, approvers]] : []
    })
    return { ...level, ...Object.fromEntries(staying) }
  })
}
