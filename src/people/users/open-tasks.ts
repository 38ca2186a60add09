import { $tenant } from '@/frame/requests/http'
import { screen_auth } from '@/frame/session/rights'
import { logFailure } from '@/kit/requests/log'
import type { Id } from '@/kit/values/ids'
import { findOwnAccount } from './account-with'
import { leftBehind } from './left-behind'
import { soleApprovals } from './sole-approvals'
import { soleServices } from './sole-services'
import { soleWork } from './sole-work'

/** Returns how many open tasks a user has. */
export const countOpenTasks = async (users_id: Id) =>
  Number((await $tenant.get('users_get_assigned_tasks1', { params: { users_id } })).data.data)

/**
 * Returns a message about the tasks that are abandoned with an account, the work to finish first, and the
 * approval levels and services that need someone else.
 */
export async function endedWork(user: Id): Promise<string> {
  const [count, sole, levels, services] = await Promise.all([
    countOpenTasks(user).catch((error) => logFailure('Open tasks', error)),
    soleWork(user),
    soleApprovals(user).catch((error) => logFailure('Approvals of a user', error)),
    soleServices(user).catch((error) => logFailure('Services of a user', error)),
  ])
  return [
    count && (count === 1 ? '1 open task will be abandoned.' : `${count} open tasks will be abandoned.`),
    count &&
      screen_auth('SCN_CHCK_MY_CHECKLIST', 'edit_screen') &&
      'Assign this work to others under "Checklists".',
    sole.unfinished.length &&
      `To be finished first, because no one else can do it: ${sole.unfinished.join(', ')}.`,
    sole.tickets.length && `No one else is assigned to these tickets: ${sole.tickets.join(', ')}.`,
    levels?.length &&
      `Records will wait for this user in these approval levels, so change their approvers first: ${levels.join(', ')}.`,
    services?.length &&
      `No one else is in charge of these services, so choose someone first: ${services.join(', ')}.`,
  ]
    .filter(Boolean)
    .join(' ')
}

interface Leaver {
  id: Id
  email?: string | null
}

/** Returns a message about what happens, and what others must take over, when an employee is inactivated. */
export async function endedAccount(employee: Leaver): Promise<string> {
  const parts = await Promise.all([switchedOff(employee), leftBehind(employee.id)])
  return parts.filter(Boolean).join(' ')
}

async function switchedOff({ id, email }: Leaver): Promise<string> {
  const { account, left = '' } = email ? await findOwnAccount({ id, email }) : {}
  return account ? `The user account will be switched off. ${await endedWork(account.id)}`.trim() : left
}
