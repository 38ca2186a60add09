import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { ifListed } from '@/kit/requests/rejections'

/** What a request for a list says about the user, such as the branches and routes they look after. */
export type Scope = Record<string, unknown>

/** The last scope that was loaded, for whom, and when. */
let known: { user: string; at: number; scope: Scope } | undefined
const currentUser = () => [session.text('domain'), session.text('USER_ID'), session.text('TOKEN')].join()

/** How long a known scope can be used while it is loaded again, in milliseconds. */
const RECENT = 10 * 60_000

/** Loads the additional branches and routes that the signed-in user looks after, if there are any. */
export async function readUserScope(): Promise<Scope> {
  const request = $api.get(path`/get_logged_user_branch_dtls/${session.number('USER_ID') ?? 0}`)
  const user = currentUser()
  const { secondary_route, secondary_branch } = (await ifListed(request))?.data.data ?? {}
  const scope = { secondary_route: secondary_route ?? [], secondary_branch: secondary_branch ?? [] }
  known = { user, at: Date.now(), scope }
  return scope
}

/** Returns the scope if it was loaded recently for the current user. */
const recentScope = () =>
  known?.user === currentUser() && Date.now() - known.at <= RECENT ? known.scope : undefined

const logged = (error: unknown) => logFailure('Branches and routes of the user', error)

/**
 * Loads the scope for each request of a page that stays open all day. A recent one is used at once, and renewed
 * for the next request.
 */
export async function readRecentScope(): Promise<Scope> {
  const scope = recentScope()
  const renewal = readUserScope()
  if (!scope) return renewal
  renewal.catch(logged)
  return scope
}

/** How many branches and routes fit into one address. */
const MOST = 200

/** Returns the scope for a GET request: without branches and routes if there are too many for its address. */
export function scopeInAddress(scope: Scope): Scope {
  const ids = [scope.secondary_route, scope.secondary_branch].flat()
  return ids.length > MOST ? { ...scope, secondary_route: [], secondary_branch: [] } : scope
}

/**
 * Returns a function that loads the scope of the user once for a page. One that is already known is used at
 * once, and renewed for the next requests. The first failure is thrown; after a second one, lists load with
 * an empty scope until it can be loaded.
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
  function begin() {
    const scope = recentScope()
    if (!scope) return read()
    readUserScope().then((renewed) => (reading = Promise.resolve(renewed)), logged)
    return Promise.resolve(scope)
  }
  return () => (reading ??= begin())
}
