import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import { ifListed } from '@/kit/requests/rejections'

/** What a request for a list says about the user, such as the branches and routes they look after. */
export type Scope = Record<string, unknown>

/** Loads the additional branches and routes that the signed-in user looks after, if there are any. */
export async function readUserScope(): Promise<Scope> {
  const request = $api.get(path`/get_logged_user_branch_dtls/${session.number('USER_ID') ?? 0}`)
  const { secondary_route, secondary_branch } = (await ifListed(request))?.data.data ?? {}
  return { secondary_route: secondary_route ?? [], secondary_branch: secondary_branch ?? [] }
}

/** How many branches and routes fit into one address. */
const MOST = 200

/** Returns the scope for a GET request: without branches and routes if there are too many for its address. */
export function scopeInAddress(scope: Scope): Scope {
  const ids = [scope.secondary_route, scope.secondary_branch].flat()
  return ids.length > MOST ? { ...scope, secondary_route: [], secondary_branch: [] } : scope
}

/**
 * Returns a function that loads the scope of the user once for a page. The first failure is thrown; after a
 * second one, lists load with an empty scope until it can be loaded.
 */
export function useUserScope(): () => Promise<Scope> {
  let reading: Promise<Scope> | null = null
  let hasFailed = false

  async function read() {
    try {
      return await readUserScope()
    } catch (error) {
      reading = null
      if (hasFailed) return { secondary_route: [], secondary_branch: [] }
      hasFailed = true
      throw error
    }
  }
  return () => (reading ??= read())
}
