import type { Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { sendAll } from '@/kit/requests/send-all'
import { createUserFromEmployee, type FutureUser, type UserOptions } from './create-user'
import type { Grant } from './product-lines'
import type { MissingGrants } from './user-products'

export interface UserRequest {
  employee: FutureUser
  roles: readonly Id[]
  grants: readonly Grant[]
}

export interface UsersOutcome {
  /** The new users, each with the products that could not be granted. */
  created: MissingGrants[]
  /** Employees whose head is not a user. */
  headless: FutureUser[]
  failed: FutureUser[]
  /** The reason for the first failure. */
  error?: unknown
}

/** Makes several employees users, starting with the heads of the others. */
export async function createUsers(
  requests: readonly UserRequest[],
  options: UserOptions,
): Promise<UsersOutcome> {
  const outcome: UsersOutcome = { created: [], headless: [], failed: [] }
  const newUsers = requests.map(({ employee }) => employee)
  for (const group of headsFirst(requests)) {
    const { done, failed } = await sendAll(group, ({ employee, roles, grants }) =>
      createUserFromEmployee(employee, roles, grants, { ...options, newUsers }),
    )
    for (const { item, answer } of done) {
      if (answer.created) outcome.created.push(answer)
      else outcome.headless.push(item.employee)
    }
    for (const { item, error } of failed) {
      logFailure(item.employee.Email, error)
      outcome.failed.push(item.employee)
      outcome.error ??= error
    }
  }
  return outcome
}

/**
 * Groups people so that heads come in an earlier group than their reportees. If people report to each other
 * in a circle, they and everyone below them form the last group.
 */
export function headsFirst<Item extends { employee: Pick<FutureUser, 'id' | 'reporting_to'> }>(
  items: readonly Item[],
): Item[][] {
  const groups: Item[][] = []
  let left = [...items]
  while (left.length > 0) {
    const ids = new Set(left.map(({ employee }) => String(employee.id)))
    const free = left.filter(({ employee }) => !ids.has(String(employee.reporting_to)))
    groups.push(free.length > 0 ? free : left)
    left = free.length > 0 ? left.filter((item) => !free.includes(item)) : []
  }
  return groups
}
