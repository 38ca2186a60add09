import { $tenant } from '@/frame/requests/http'
import { session, type Entity } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'

/** Returns a warning with the number of users in all companies who would lose a role, or an empty string. */
export async function pagesLost(role: Id): Promise<string> {
  const nobodyElse = { name: 'no_name', email: 'no_email', des: 'no_designation_id', dep: 'no_department_id' }
  const companies = session.list<Entity>('entitydata')
  const users = await Promise.all(
    companies.map(({ id: entity_id }) => {
      const params = { ...nobodyElse, branch: 'no_branch_id', role: [role], entity_id, page: 1, size: 1000 }
      return rowsOrNone<{ id: Id }>($tenant.get('getUser_by_pagination', { params }))
    }),
  )
  // Some users work for several companies.
  const { size: count } = new Set(users.flat().map(({ id }) => String(id)))
  if (!count) return ''
  return count === 1
    ? '1 user will lose the pages of this role.'
    : `${count} users will lose the pages of this role.`
}
