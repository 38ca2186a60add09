import { ANALYTICS_PRODUCT, registerAnalyticsUser } from '@/analytics/analytics-users'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { sameValues, type Id } from '@/kit/values/ids'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { withReason } from '@/kit/requests/save-failure'
import { sendAll } from '@/kit/requests/send-all'
import { global_push_toast } from '@/kit/messages/toast'
import type { Grant, Product } from './product-lines'

export const readProducts = async (): Promise<Product[]> =>
  listOf(await $tenant.get('getpuductformclient', { params: { sub_domain: session.text('domain') } }))

/** A saved user account. */
export interface Account {
  id: Id
  name: string
  email: string
  department_id?: Id | null
}

/** A product that could not be granted. */
export type MissingGrant = Grant & { error?: unknown }

/** A user and the products that could not be granted. */
export interface MissingGrants {
  account: Account
  missing: MissingGrant[]
}

/** What a screen saves along with a grant: the entities for which it was made, or who made it. */
export type GrantOrigin = { entity: string[] } | { created_by: string } | Record<string, never>

/** Saves one row for each grant. Returns which ones succeeded and which failed. */
export const postGrants = (user: Id, grants: readonly Grant[], origin: GrantOrigin = {}) =>
  sendAll(grants, ({ effective_from, product_id }) =>
    $tenant.post('user_products', {
      user_products: { effective_from, product_id, users_id: user, ...origin },
    }),
  )

/** Loads the products that a user has. */
export const readGrants = async (users_id: Id) =>
  listOf<Grant>(await $tenant.get('get_puductform_users_id', { params: { users_id, active: true } }))

/** Grants products to a user and returns those that failed. Also registers users of the analytics product. */
export async function grantProducts(
  account: Account,
  grants: readonly Grant[],
  origin?: GrantOrigin,
  /** Products that the user already has and that are not granted again. */
  held: readonly Grant[] = [],
) {
  const isHeld = (grant: Grant) => held.some((one) => sameValues(one, grant, 'product_id', 'effective_from'))
  const open = grants.filter((grant) => !isHeld(grant))
  const { failed } = await postGrants(account.id, open, origin)
  const granted = grants.filter((grant) => !failed.some(({ item }) => item === grant))
  const [entity] = origin && 'entity' in origin ? origin.entity : []
  if (granted.some(({ code }) => code === ANALYTICS_PRODUCT)) {
    registerAnalyticsUser(account, entity).catch((error) => logFailure('Analytics user', error))
  }
  return failed.map(({ item, error }): MissingGrant => ({ ...item, error }))
}

/** Returns the names of the products for a message. */
export const grantNames = (grants: readonly Grant[]) =>
  grants.map(({ name, product_id }) => name ?? product_id).join(', ')

/** Reports which products are missing for which users, and offers to grant them again. */
export function tellMissingGrants(all: readonly MissingGrants[], origin?: GrantOrigin) {
  const lacking = all.filter(({ missing }) => missing.length > 0)
  if (lacking.length === 0) return
  const names = lacking.map(({ account, missing }) => `${account.name} (${grantNames(missing)})`)
  const what = `These products could not be granted: ${names.join('; ')}.`
  global_push_toast('error', withReason(what, lacking[0]!.missing[0]!.error), {
    name: 'Try again',
    run: async () => {
      const { done, failed } = await sendAll(lacking, async ({ account, missing }) => ({
        account,
        missing: await grantProducts(account, missing, origin, await readGrants(account.id)),
      }))
      const left = [...done.map(({ answer }) => answer), ...failed.map(({ item }) => item)]
      if (left.every(({ missing }) => missing.length === 0)) global_push_toast('success', 'Products granted')
      tellMissingGrants(left, origin)
    },
  })
}
