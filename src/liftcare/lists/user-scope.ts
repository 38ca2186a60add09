import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'

/** What a list is told of its reader, such as the branches and routes whose records concern him. */
export type Scope = Record<string, unknown>

/** The branches and routes that the signed-in user looks after besides the own ones. */
export async function readUserScope(): Promise<Scope> {
  const answer = await $api.get(path`/get_logged_user_branch_dtls/${session.number('USER_ID') ?? 0}`)
  const { secondary_route, secondary_branch } = answer.data.data
  return { secondary_route: secondary_route ?? [], secondary_branch: secondary_branch ?? [] }
}

/**
 * The same, read once for a page. When it could not be read, no list is asked for at first; from the second failure on
 * they are asked for with an empty one, until it can be read after all.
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
