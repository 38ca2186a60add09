import { $tenant } from '@/frame/requests/http'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { findOwnAccount } from './account-with'
import { unfinishedRatings } from '../open-ratings'
import { leftBehind } from './left-behind'
import { recurringTasks } from './recurring-tasks'
import { soleApprovals } from './sole-approvals'
import { soleServices } from './sole-services'
import { soleWork } from './sole-work'

/** Returns how many open tasks a user has. */
export const countOpenTasks = async (users_id: Id) =>
  Number((await $tenant.get('users_get_assigned_tasks1', { params: { users_id } })).data.data)

/** Reports that a part of the work could not be checked. */
export type Missed = (error: unknown) => void

/** Returns how many customer visits a user still has to make. */
async function countPlannedVisits(user: Id): Promise<number> {
  const params = {
    from_date: today(),
    to_date: 'toDate',
    user_id: [user],
    status: 'nostatus',
    entity_id: session.text('ENTITY_ID'),
    page: 1,
    size: 1000,
    count: 'false',
  }
  const visits = await rowsOrNone<{ status: string }>($tenant.get('getclientvisits/filter', { params }))
  return visits.filter(({ status }) => status === 'Scheduled').length
}

/**
 * Returns a message about the tasks that are abandoned with an account, the work to finish first, and the
 * approval levels and services that need someone else.
 */
export async function endedWork(user: Id, missed: Missed): Promise<string> {
  const [count, recurring, sole, visits, levels, services] = await Promise.all([
    countOpenTasks(user).catch(missed),
    mayEditChecklists() ? recurringTasks(user).catch(missed) : undefined,
    soleWork(user, missed),
    countPlannedVisits(user).catch(missed),
    soleApprovals(user, missed).catch(missed),
    soleServices(user).catch(missed),
  ])
  return [
    count && (count === 1 ? '1 open task will be abandoned.' : `${count} open tasks will be abandoned.`),
    recurring && `This also stops their recurring tasks: ${recurring}.`,
    count && mayEditChecklists() && 'Assign this work to others under "Checklists".',
    sole.unfinished.length &&
      `To be finished first, because no one else can do it: ${sole.unfinished.join(', ')}.`,
    sole.tickets.length && `No one else is assigned to these tickets: ${sole.tickets.join(', ')}.`,
    visits && `Planned visits to hand over under "Visits": ${visits}.`,
    levels?.length &&
      `Records will wait for this user in these approval levels, so change their approvers first: ${levels.join(', ')}. Before that, let this user decide on anything already waiting there.`,
    services?.length &&
      `No one else is in charge of these services, so choose someone first: ${services.join(', ')}.`,
  ]
    .filter(Boolean)
    .join(' ')
}

const mayEditChecklists = () => screen_auth('SCN_CHCK_MY_CHECKLIST', 'edit_screen')

/** Returns the message after an activation. The recurring tasks of inactivated people are not given back. */
export const activated = () =>
  mayEditChecklists()
    ? 'Activated successfully. To give back recurring tasks, assign them again under "Checklists".'
    : 'Activated successfully'

/** Like `endedWork`, with the appraisals of the employee to whom the account belongs. */
export async function endedUser({ id, email }: { id: Id; email: string }, missed: Missed): Promise<string> {
  async function ratings() {
    const params = { entity_id: session.text('ENTITY_ID') }
    const employees = await rowsOrNone<{ id: Id }>($tenant.get(path`validate_mail/${email}`, { params }))
    return employees.length === 1 ? unfinishedRatings(employees[0]!.id) : ''
  }
  const parts = await Promise.all([endedWork(id, missed), ratings().catch(missed)])
  return parts.filter(Boolean).join(' ')
}

interface Leaver {
  id: Id
  email?: string | null
}

/** Returns a message about what happens, and what others must take over, when an employee is inactivated. */
export async function endedAccount(employee: Leaver, missed: Missed): Promise<string> {
  const parts = await Promise.all([switchedOff(employee, missed), leftBehind(employee.id, missed)])
  return parts.filter(Boolean).join(' ')
}

async function switchedOff({ id, email }: Leaver, missed: Missed): Promise<string> {
  const found = email ? await findOwnAccount({ id, email }).catch(missed) : undefined
  if (!found?.account) return found?.left ?? ''
  return `The user account will be switched off. ${await endedWork(found.account.id, missed)}`.trim()
}
