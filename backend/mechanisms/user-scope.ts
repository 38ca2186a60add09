import type { Call } from '../engine/call'
import { chosen } from '../engine/filters'
import { valuesAt } from '../engine/present'
import { Refusal } from '../engine/refusal'
import type { Row } from '../engine/table'
import { same, toIds } from '../engine/values'
import { findTable } from '../tables'
import { question } from './list'

/** Rejects a list unless the request names the signed-in user under these keys, as the real service needs it. */
export const namingUser =
  (...keys: string[]) =>
  (call: Call) => {
    const asked = question(call)
    const missing = keys.find((key) => !same(asked.one(key), call.user.id))
    if (missing) throw new Refusal(403, `"${missing}" has to be the id of the signed-in user.`)
    return () => true
  }

/**
 * Returns a filter for rows in the branches and on the routes of the user. Administrators get all rows. The
 * query can leave out secondary branches and routes, but not add any. `branch` and `route` are the paths from
 * a row to its branch and route.
 * Users without routes work in the whole branch. Rows that users have created are always included, because
 * the client looks for them after a lost response.
 */
export function inUserScope(name: string, branch: string, route?: string) {
  const table = findTable(name)
  return (call: Call) => {
    const { user, query, records } = call
    query.passOver('secondary_branch', 'secondary_route', 'user_id', 'logged_user_id')
    if (user.administrator) return () => true
    const within = (own: number[], secondary: unknown, key: string) => {
      const asked = toIds(chosen(key, query.list(key)))
      const extra = toIds(secondary).filter((id) => !asked.length || asked.includes(id))
      return new Set([...own, ...extra])
    }
    const { branch_id, secondary_branch, secondary_route } = user.record
    const branches = within(toIds(branch_id), secondary_branch, 'secondary_branch')
    const routes = within([], secondary_route, 'secondary_route')
    const lies = (row: Row, path: string, places: Set<number>) => {
      const ids = toIds(valuesAt(records, table, row, path))
      return ids.length === 0 || ids.some((id) => places.has(id))
    }
    return (row: Row) =>
      same(row.created_by, user.id) ||
      (lies(row, branch, branches) && (!route || routes.size === 0 || lies(row, route, routes)))
  }
}
