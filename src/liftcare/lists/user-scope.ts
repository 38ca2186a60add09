import { $api } from '@/frame/http'
import { session } from '@/frame/session'
import { path } from '@/kit/requests/path'
import { readOnce } from '@/kit/requests/read-once'

/** What a list is told of its reader, such as the branches and routes whose records concern him. */
export type Scope = Record<string, unknown>

/** The branches and routes that the signed-in user looks after besides the own ones. */
export async function readUserScope(): Promise<Scope> {
  const answer = await $api.get(path`/get_logged_user_branch_dtls/${session.number('USER_ID') ?? 0}`)
  const { secondary_route, secondary_branch } = answer.data.data
  return { secondary_route: secondary_route ?? [], secondary_branch: secondary_branch ?? [] }
}

/**
 * The same, read once for a page. No list is asked for without it at first; when it cannot be read a second time either,
 * they are asked for with an empty one.
 */
export function useUserScope(): () => Promise<Scope> {
  let hasFailed = false
  return readOnce(async () => {
    try {
      return await readUserScope()
    } catch (error) {
      if (hasFailed) return { secondary_route: [], secondary_branch: [] }
      hasFailed = true
      throw error
    }
  })
}
