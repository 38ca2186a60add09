import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { withReason } from '@/kit/requests/save-failure'
import { global_push_toast } from '@/kit/messages/toast'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { activateAccount, inactivateAccount } from '../users/account-activity'
import { findOwnAccount, isUser } from '../users/account-with'

export type ActivityChange = 'inactivate' | 'activate'

interface Employee {
  id: Id
  Name: string
  Email?: string | null
  /** The start of the reporting line. */
  effectivefrom?: string | null
  /** Whether the employee has a user account. Loaded if it is missing and no account is found. */
  is_user?: boolean | number | null
}

/** Activates or inactivates an employee and their user account. Reports if the account did not follow. */
export async function changeActivity(change: ActivityChange, employee: Employee, mail: boolean) {
  const { id, effectivefrom } = employee
  await $tenant.put(path`employee/${id}/${change}`, {})
  if (change === 'inactivate' && effectivefrom) {
    // The start of the last reporting line is saved as the resignation date.
    $tenant.put(path`employee/${id}`, { employee: { resignation_date: effectivefrom } }).catch((error) => {
      logFailure('Resignation date', error)
      const what = `The resignation date of ${employee.Name} could not be saved.`
      global_push_toast('error', withReason(what, error))
    })
  }
  switchAccount(change, employee, mail)
}

async function switchAccount(change: ActivityChange, employee: Employee, mail: boolean) {
  const { id, Name, Email } = employee
  try {
    const { account, left } = Email ? await findOwnAccount({ id, email: Email }) : {}
    if (account)
      await (change === 'activate' ? activateAccount : inactivateAccount)(account.id, account.email, mail)
    else if (left) global_push_toast('warning', left)
    else if (change === 'inactivate') await reportMissingAccount(employee)
  } catch (error) {
    logFailure('Account of an employee', error)
    const state = change === 'activate' ? 'still switched off' : 'still active: this person can sign in'
    global_push_toast('error', withReason(`The user account of ${Name} is ${state}.`, error), {
      name: 'Try again',
      run: () => switchAccount(change, employee, mail),
    })
  }
}

/** Reports that no account was found for a user who leaves. Its email may be a different one. */
async function reportMissingAccount({ id, Name, is_user }: Employee) {
  const hasAccount =
    is_user === undefined
      ? await isUser(id).catch((error) => logFailure('Account of an employee', error))
      : isOn(is_user)
  if (!hasAccount) return
  const state = 'was not found and may still be active'
  global_push_toast(
    'error',
    `The user account of ${Name} ${state}. Look for it in "Users" and inactivate it.`,
  )
}
