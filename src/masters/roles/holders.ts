import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Id } from '@/kit/values/ids'

/** What the users who hold a role lose with it. */
export async function pagesLost(role: Id): Promise<string> {
  const nobodyElse = { name: 'no_name', email: 'no_email', des: 'no_designation_id', dep: 'no_department_id' }
  const params = {
    ...nobodyElse,
    branch: 'no_branch_id',
    role: [role],
    entity_id: session.text('ENTITY_ID'),
    page: 1,
    size: 10,
  }
  const { data } = await $tenant.get<{ count: number }>('getUser_by_pagination', { params })
  if (!data.count) return ''
  return data.count === 1
    ? '1 user loses the pages of this role.'
    : `${data.count} users lose the pages of this role.`
}
