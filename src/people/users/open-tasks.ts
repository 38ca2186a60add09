import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import type { Id } from '@/kit/values/ids'
import { findOwnAccount } from './account-with'
import { soleApprovals } from './sole-approvals'
import { soleWork } from './sole-work'

/** Returns how many open tasks a user has. */
export const countOpenTasks = async (users_id: Id) =>
  Number((await $tenant.get('users_get_assigned_tasks1', { params: { users_id } })).data.data)

/**
 * Returns a message about the tasks that are abandoned with an account, the work to finish first, and the
 * approval levels that need someone else.
 */
export async function endedWork(user: Id): Promise<string> {
  const [count, sole, levels] = await Promise.all([
    countOpenTasks(user).catch((error) => logFailure('Open tasks', error)),
    soleWork(user),
    soleApprovals(user).catch((error) => logFailure('Approvals of a user', error)),
  ])
  return [
    count && (count === 1 ? '1 open task will be abandoned.' : `${count} open tasks will be abandoned.`),
    sole.length && `To be finished first, because no one else can do it: ${sole.join(', ')}.`,
    levels?.length &&
      `Records will wait for this user in these approval levels, so change their approvers first: ${levels.join(', ')}.`,
  ]
    .filter(Boolean)
    .join(' ')
}

/** Returns a message about what happens to an employee's user account when the employee is inactivated. */
export async function endedAccount(employee: { id: Id; email?: string | null }): Promise<string> {
  const { id, email } = employee
  const { account, left = '' } = email ? await findOwnAccount({ id, email }) : {}
  return account ? `The user account will be switched off. ${await endedWork(account.id)}`.trim() : left
}
