import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { wasRefused } from '@/kit/requests/refusals'
import type { Id } from '@/kit/values/ids'
import type { Grant } from './product-lines'
import { postGrants, readGrants } from './user-products'

export interface Replacement {
  /** Why the products are not replaced; left out when they are. */
  error?: unknown
  /** What could not be granted. */
  failed: Grant[]
  /** What the user had and could not get back after that. */
  lost: Grant[]
}

/**
 * Gives a user these products in place of those held so far. All old rows end before the new ones are stored; when
 * something fails after that, or perhaps after that, whatever was held is granted again.
 */
export async function replaceProducts(
  user: Id,
  held: readonly Grant[],
  wanted: readonly Grant[],
): Promise<Replacement> {
  try {
    await $tenant.get('update_puductform_users_id', { params: { users_id: user } })
  } catch (error) {
    return { error, failed: [], lost: wasRefused(error) ? [] : await putBack(user, held, []) }
  }
  const { done, failed } = await postGrants(user, wanted)
  if (failed.length === 0) return { failed: [], lost: [] }
  return {
    error: failed[0]!.error,
    failed: failed.map(({ item }) => item),
    lost: await putBack(
      user,
      held,
      done.map(({ item }) => item),
    ),
  }
}

/** Grants again what the user has no more, and answers what could not be. */
async function putBack(user: Id, held: readonly Grant[], stored: readonly Grant[]): Promise<Grant[]> {
  const present = await readGrants(user).catch((error) => {
    logFailure('Products of a user', error)
    return stored
  })
  const ids = new Set(present.map(({ product_id }) => String(product_id)))
  const { failed } = await postGrants(
    user,
    held.filter(({ product_id }) => !ids.has(String(product_id))),
  )
  return failed.map(({ item }) => item)
}
