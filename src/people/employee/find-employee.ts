import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'

interface Person {
  email: string
  empno: string
}

/**
 * Returns a key that is equal for two records of one person. It takes both fields: people may share an email,
 * and two open forms may propose the same number.
 */
export const identity = ({ email, empno }: { [K in keyof Person]?: string | null }) =>
  JSON.stringify([comparable(email), comparable(empno)])

/** Finds the saved employees with this email and number. */
export async function findEmployees(person: Person): Promise<{ id: Id }[]> {
  const params = { entity_id: session.text('ENTITY_ID') }
  const namesakes = listOf<{ id: Id }>(await $tenant.get(path`validate_mail/${person.email}`, { params }))
  const employees = await Promise.all(
    namesakes.map(async ({ id }) => ({ ...(await $tenant.get(path`employee/${id}`)).data.data, id })),
  )
  return employees.filter((employee) => identity(employee) === identity(person))
}
