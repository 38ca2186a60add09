/*
 * Finds out which imported employees already have a user account and links the two. The users of
 * the entity are read once, the employees are narrowed to those whose email occurs among them, and
 * each of these is then looked up and linked. Failures end in a message whose button starts the
 * same process again for the employees concerned.
 */
import { $tenant } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { fewNames } from '@/kit/requests/partly-saved'
import { withReason } from '@/kit/requests/save-failure'
import { sendAll } from '@/kit/requests/send-all'
import { comparable } from '@/kit/values/same-text'
import { findEmployees } from '../employee/find-employee'
import { colleaguesOnce, ownAccount } from '../users/account-with'
import { linkAccount } from '../users/link-account'
import type { ImportedEmployee } from './employee-import'

/**
 * Links imported employees to the user accounts that they already have: a new organisation has users before
 * it has employees. If this fails, the user can try again.
 */
export async function linkImported(employees: readonly ImportedEmployee[]): Promise<void> {
  // The list must not be empty. `planEmployeeImport` gives all records the same entity, so the
  // first one speaks for all.
  const company = employees[0]!.entity_id!
  try {
    const params = { active: true, entity_id: company }
    const users = await rowsOrNone<{ email: string }>($tenant.get('users', { params }))
    const emails = new Set(users.map(({ email }) => comparable(email)))
    const holders = employees.filter(({ email }) => emails.has(comparable(email)))
    const readColleagues = colleaguesOnce()
    const { failed } = await sendAll(holders, async ({ email, empno }) => {
      // An imported record has no id, so the stored employee is looked up first.
      const [employee] = await findEmployees({ email, empno })
      const account = employee && (await ownAccount({ id: employee.id, email }, readColleagues))
      if (account) await linkAccount({ id: employee.id, empno }, account.id, company)
    })
    // Just the employees that failed are reported, so a retry leaves out those already handled.
    if (failed.length)
      report(
        failed.map(({ item }) => item),
        failed[0]!.error,
      )
  } catch (error) {
    // An error here, such as a failed request for the users, leaves open who is linked, so the
    // whole list is reported.
    report(employees, error)
  }
}

function report(employees: readonly ImportedEmployee[], error: unknown) {
  logFailure('Accounts of imported employees', error)
  const names = fewNames(employees.map(({ name }) => name))
  const what = `Employees who may not be linked to their user accounts yet: ${names}.`
  global_push_toast('error', withReason(what, error), {
    name: 'Try again',
    run: () => linkImported(employees),
  })
}
