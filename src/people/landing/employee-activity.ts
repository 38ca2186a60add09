import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { global_push_toast } from '@/kit/messages/toast'
import type { Id } from '@/kit/values/ids'
import { activateAccount, inactivateAccount } from '../users/account-activity'
import { ownAccount } from '../users/account-with'

export type ActivityChange = 'inactivate' | 'activate'

interface Employee {
  id: Id
  Name: string
  Email?: string | null
  /** The start of the reporting line. */
  effectivefrom?: string | null
}

/** Activates or inactivates an employee and their user account. Reports if the account did not follow. */
export async function changeActivity(change: ActivityChange, employee: Employee, mail: boolean) {
  const { id, effectivefrom } = employee
  await $tenant.put(path`employee/${id}/${change}`, {})
  if (change === 'inactivate' && effectivefrom) {
    // The start of the last reporting line is saved as the resignation date.
    $tenant.put(path`employee/${id}`, { employee: { resignation_date: effectivefrom } }).catch((error) => {
      logFailure('Resignation date', error)
      global_push_toast('error', `The resignation date of ${employee.Name} could not be saved`)
    })
  }
  switchAccount(change, employee, mail)
}

async function switchAccount(change: ActivityChange, employee: Employee, mail: boolean) {
  const { id, Name, Email } = employee
  if (!Email) return
  try {
    const account = await ownAccount({ id, email: Email })
    if (account)
      await (change === 'activate' ? activateAccount : inactivateAccount)(account.id, account.email, mail)
  } catch (error) {
    logFailure('Account of an employee', error)
    const state = change === 'activate' ? 'still switched off' : 'still active: this person can sign in'
    global_push_toast('error', `The user account of ${Name} is ${state}`, {
      name: 'Try again',
      run: () => switchAccount(change, employee, mail),
    })
  }
}
