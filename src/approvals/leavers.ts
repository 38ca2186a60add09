import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { foundOrNone } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'

/** The approvers of a level. The name of the field depends on the kind of record. */
type Approvers = Partial<Record<'users_id' | 'user_ids', Id[] | null>>
const NAMES = ['users_id', 'user_ids'] as const

export const readLeavers = async () =>
  listOf<{ id: Id }>(await $api.get('/users', { params: { active: false } })).map(({ id }) => String(id))

/**
 * Returns the ids of inactive users as text, or none if they cannot be loaded. Do not use a list of active
 * users instead: some of these lists are incomplete.
 */
export const knownLeavers = async (): Promise<Set<string>> =>
  new Set(
    await readLeavers().catch((error: unknown) => {
      logFailure('Inactive users', error)
      return []
    }),
  )

/**
 * Removes inactive users from the approvers of the levels: a record would wait for them forever. A level
 * keeps its approvers if all of them are inactive, because an empty level would count as passed.
 */
export async function withoutLeavers<Level extends object>(
  levels: Level[],
  leavers?: ReturnType<typeof readLeavers>,
): Promise<Level[]> {
  if (!levels.length) return levels
  const left = new Set(await foundOrNone(leavers ?? readLeavers()))

  return levels.map((level) => {
    const staying = NAMES.flatMap((name) => {
      const approvers = ((level as Approvers)[name] ?? []).filter((id) => !left.has(String(id)))
      return approvers.length ? [[name, approvers]] : []
    })
    return { ...level, ...Object.fromEntries(staying) }
  })
}
