import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import type { Id } from '@/kit/values/ids'
import { findOwnAccount } from './account-with'
import { soleWork } from './sole-work'

/** How many open tasks a user has. */
export const countOpenTasks = async (users_id: Id) =>
  Number((await $tenant.get('users_get_assigned_tasks1', { params: { users_id } })).data.data)

/** What ends when an account is switched off, and what has to be finished before. */
export async function endedWork(user: Id): Promise<string> {
  const [count, sole] = await Promise.all([
    countOpenTasks(user).catch((error) => logFailure('Open tasks', error)),
    soleWork(user),
  ])
  return [
    count && (count === 1 ? '1 open task will be abandoned.' : `${count} open tasks will be abandoned.`),
    sole.length && `To be finished first, because no one else can do it: ${sole.join(', ')}.`,
  ]
    .filter(Boolean)
    .join(' ')
}

/** The same for an employee, whose account is switched off as well. */
export async function endedAccount(employee: { id: Id; email?: string | null }): Promise<string> {
  const { id, email } = employee
  const { account, left = '' } = email ? await findOwnAccount({ id, email }) : {}
  return account ? `The user account will be switched off. ${await endedWork(account.id)}`.trim() : left
}
