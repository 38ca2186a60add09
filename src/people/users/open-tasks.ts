import { $tenant } from '@/frame/requests/http'
import type { Id } from '@/kit/values/ids'
import { accountWith } from './account-with'

/** How many open tasks a user has. */
export const countOpenTasks = async (users_id: Id) =>
  Number((await $tenant.get('users_get_assigned_tasks1', { params: { users_id } })).data.data)

/** What ends when an account is switched off. */
export async function abandonedTasks(user: Id): Promise<string> {
  const count = await countOpenTasks(user)
  if (!count) return ''
  return count === 1 ? '1 open task is abandoned.' : `${count} open tasks are abandoned.`
}

/** The same for an employee, whose account has this e-mail. */
export async function endedAccount(email: string | null | undefined): Promise<string> {
  const account = email ? await accountWith(email) : undefined
  return account ? `The user account is switched off. ${await abandonedTasks(account.id)}`.trim() : ''
}
