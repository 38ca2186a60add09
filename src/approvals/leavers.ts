import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'

/** The approvers of a level. The name of the field depends on the kind of record. */
type Approvers = Partial<Record<'users_id' | 'user_ids', Id[] | null>>
const NAMES = ['users_id', 'user_ids'] as const

/**
 * Removes inactive users from the approvers of the levels: a record would wait for them forever. A level
 * keeps its approvers if all of them are inactive, because an empty level would count as passed.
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
