import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { wasRejected } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import type { Grant } from './product-lines'
import { postGrants, readGrants } from './user-products'

export interface Replacement {
  /** Why the products were not replaced. Missing if they were. */
  error?: unknown
  /** New products that could not be granted. */
  failed: Grant[]
  /** Previous products that could not be restored. */
  lost: Grant[]
}

/**
 * Replaces the products of a user. The old ones are removed before the new ones are saved. If a new one
 * fails, or the response to the removal was lost, the missing old ones are granted again.
 */
export async function replaceProducts(
  user: Id,
  held: readonly Grant[],
  wanted: readonly Grant[],
): Promise<Replacement> {
  try {
    await $tenant.get('update_puductform_users_id', { params: { users_id: user } })
  } catch (error) {
    return { error, failed: [], lost: wasRejected(error) ? [] : await putBack(user, held, []) }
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

/** Grants the `held` products that the user no longer has. Returns those that failed. */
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
