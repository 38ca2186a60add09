import { ANALYTICS_PRODUCT, registerAnalyticsUser } from '@/analytics/analytics-users'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { alike, type Id } from '@/kit/values/ids'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sendAll } from '@/kit/requests/send-all'
import { global_push_toast } from '@/kit/messages/toast'
import type { Grant, Product } from './product-lines'

export const readProducts = async (): Promise<Product[]> =>
  listOf(await $tenant.get('getpuductformclient', { params: { sub_domain: session.text('domain') } }))

/** A user account that exists. */
export interface Account {
  id: Id
  name: string
  email: string
  department_id?: Id | null
}

/** What a user should have and has not got. */
export interface MissingGrants {
  account: Account
  missing: Grant[]
}

/** Who made a grant, or for which entities it was made: what the screens add to it. */
export type GrantOrigin = { entity: string[] } | { created_by: string } | Record<string, never>

/** Stores one row for each grant; answers which were stored and which failed. */
export const postGrants = (user: Id, grants: readonly Grant[], origin: GrantOrigin = {}) =>
  sendAll(grants, ({ effective_from, product_id }) =>
    $tenant.post('user_products', {
      user_products: { effective_from, product_id, users_id: user, ...origin },
    }),
  )

/** The products that a user has now. */
export const readGrants = async (users_id: Id) =>
  listOf<Grant>(await $tenant.get('get_puductform_users_id', { params: { users_id, active: true } }))

/** Grants a new user the products and answers those that failed. The analytics service learns of its users. */
export async function grantProducts(
  account: Account,
  grants: readonly Grant[],
  origin?: GrantOrigin,
  /** What an earlier try has stored without an answer. */
  held: readonly Grant[] = [],
) {
  const isHeld = (grant: Grant) => held.some((one) => alike(one, grant, 'product_id', 'effective_from'))
  const open = grants.filter((grant) => !isHeld(grant))
  const { failed } = await postGrants(account.id, open, origin)
  const granted = grants.filter((grant) => !failed.some(({ item }) => item === grant))
  const [entity] = origin && 'entity' in origin ? origin.entity : []
  if (granted.some(({ code }) => code === ANALYTICS_PRODUCT)) {
    registerAnalyticsUser(account, entity).catch((error) => logFailure('Analytics user', error))
  }
  return failed.map(({ item }) => item)
}

/** The products by their names, for a message. */
export const grantNames = (grants: readonly Grant[]) =>
  grants.map(({ name, product_id }) => name ?? product_id).join(', ')

/** Names the users who lack products, and offers to grant just these once more. */
export function tellMissingGrants(all: readonly MissingGrants[], origin?: GrantOrigin) {
  const lacking = all.filter(({ missing }) => missing.length > 0)
  if (lacking.length === 0) return
  const names = lacking.map(({ account, missing }) => `${account.name} (${grantNames(missing)})`)
  global_push_toast('error', `These products could not be granted: ${names.join('; ')}`, {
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
