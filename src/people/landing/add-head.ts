import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { global_push_toast } from '@/kit/messages/toast'
import { ownEntity, postUser } from '../users/create-user'
import type { Grant } from '../users/product-lines'
import { grantProducts, type Account, type MissingGrants } from '../users/user-products'
import type { EmployeeRow } from './employee-row'

export interface NewHead {
  name: string
  email: string
  empno: string
  designation_id: Id | null
  last_name: string
}

/**
 * Puts a new employee, who is a user at once, on top of the only one there is. When a step fails, the next try goes on
 * with the employee already created and writes to it what has been changed in the form since.
 */
export function headAdder(below: EmployeeRow) {
  let head: { id: Id } | undefined

  return async function add(
    form: NewHead,
    roles: readonly Id[],
    grants: readonly Grant[],
  ): Promise<MissingGrants> {
    const entity_id = session.text('ENTITY_ID')
    const employee = { ...form, entity_id, higher_position: true, reporting_to: 0, is_user: true }
    const { data } = head
      ? await $tenant.put(path`employee/${head.id}`, { employee })
      : await $tenant.post('employee', { employee })
    const { id } = (head ??= data.data as { id: Id })
    await $tenant.put(path`employee/${below.id}`, { employee: { reporting_to: id, higher_position: false } })

    const user = {
      name: form.name,
      email: form.email,
      roles,
      designation_id: form.designation_id,
      created_by: session.text('USER_ID'),
      product_ids: grants.map(({ product_id }) => product_id),
      ...ownEntity(),
      entity_id,
    }
    const account = await postUser(user, true)
    putAccountUnder(below, account)
    return { account, missing: await grantProducts(account, grants, ownEntity()) }
  }
}

/** Escalations follow the reporting line of the accounts. */
async function putAccountUnder({ Name, Email }: EmployeeRow, head: Account) {
  try {
    const { data } = await $tenant.get(path`validate_mail_user/${Email}/${session.text('ENTITY_ID')}`)
    const [account] = data.data as { id: Id }[]
    if (account) await $tenant.put(path`users/${account.id}`, { user: { reporting_to_id: head.id } })
  } catch (error) {
    logFailure('Reporting line of an account', error)
    global_push_toast('error', `The user account of ${Name} does not report to ${head.name} yet`, {
      name: 'Try again',
      run: () => putAccountUnder({ Name, Email } as EmployeeRow, head),
    })
  }
}
