import { $tenant } from '@/frame/requests/http'
import type { Id } from '@/kit/values/ids'
import type { Grant } from './product-lines'
import { postGrants } from './user-products'

export interface Replacement {
  /** What the user has now. */
  held: Grant[]
  /** What could not be granted. */
  failed: Grant[]
  /** What the user had and could not get back after that. */
  lost: Grant[]
}

/**
 * Gives a user these products in place of those held so far. All old rows end before the new ones are stored; when a
 * new one fails, whatever it was to take the place of is granted again.
 */
export async function replaceProducts(
  user: Id,
  held: readonly Grant[],
  wanted: readonly Grant[],
): Promise<Replacement> {
  await $tenant.get('update_puductform_users_id', { params: { users_id: user } })
  const { done, failed } = await postGrants(user, wanted)
  const stored = done.map(({ item }) => item)
  if (failed.length === 0) return { held: stored, failed: [], lost: [] }

  const isStored = new Set(stored.map(({ product_id }) => String(product_id)))
  const back = await postGrants(
    user,
    held.filter(({ product_id }) => !isStored.has(String(product_id))),
  )
  return {
    held: [...stored, ...back.done.map(({ item }) => item)],
    failed: failed.map(({ item }) => item),
    lost: back.failed.map(({ item }) => item),
  }
}
