import { $http } from '@/frame/http'
import { session } from '@/frame/session'
import type { Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { global_push_toast } from '@/kit/messages/toast'
import { createUserFromEmployee, type FutureUser, type UserOutcome } from '../users/create-user'
import type { Grant } from '../users/product-lines'
import type { Account } from '../users/user-products'
import type { EmployeeRow } from './employee-row'

export interface NewHead {
  name: string
  last_name: string
  empno: string
  email: string
  designation_id: Id | null
}

/**
 * Puts a new employee, who becomes a user, on top of the only one there is. When a step fails, the next try goes on
 * with the employee already created and writes to it what has been changed in the form since.
 */
export function headAdder(below: EmployeeRow) {
  const head: Partial<FutureUser> = {}

  return async function add(
    form: NewHead,
    roles: readonly Id[],
    grants: readonly Grant[],
  ): Promise<UserOutcome> {
    const employee = { ...form, entity_id: session.text('ENTITY_ID'), higher_position: true, reporting_to: 0 }
    const { data } = head.id
      ? await $http.put(path`employee/${head.id}`, { employee })
      : await $http.post('employee', { employee })
    Object.assign(head, {
      id: data.data.id,
      Name: form.name,
      Email: form.email,
      designation: form.designation_id,
      higher_position: true,
      refno: data.data.refno,
    })

    await $http.put(path`employee/${below.id}`, {
      employee: { reporting_to: head.id, higher_position: false },
    })
    const outcome = await createUserFromEmployee(head as FutureUser, roles, grants, { mail: true })
    if (outcome.created) putAccountUnder(below, outcome.account)
    return outcome
  }
}

/** Escalations follow the reporting line of the accounts. */
async function putAccountUnder({ Name, Email }: EmployeeRow, head: Account) {
  try {
    const { data } = await $http.get(path`validate_mail_user/${Email}/${session.text('ENTITY_ID')}`)
    const [account] = data.data as { id: Id }[]
    if (account) await $http.put(path`users/${account.id}`, { user: { reporting_to_id: head.id } })
  } catch (error) {
    logFailure('Reporting line of an account', error)
    global_push_toast('error', `The user account of ${Name} does not report to ${head.name} yet`, {
      name: 'Try again',
      run: () => putAccountUnder({ Name, Email } as EmployeeRow, head),
    })
  }
}
