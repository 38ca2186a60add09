/*
 * Puts a new head above an organisation's only employee. The order matters: the head is created
 * first, since its id is needed to move the other employee below it, and then the account is added
 * or linked, given its products and placed above the other account. The functions that create the
 * employee and the account are made once per `headAdder`, so a retry must call the same returned
 * `add`.
 */
import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import type { Id } from '@/kit/values/ids'
import { createOnce } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { withReason } from '@/kit/requests/save-failure'
import { global_push_toast } from '@/kit/messages/toast'
import { findEmployees } from '../employee/find-employee'
import { ownAccount } from '../users/account-with'
import { accountAdder } from '../users/add-account'
import { madeFor, orLinkOwn } from '../users/create-user'
import type { Grant } from '../users/product-lines'
import { referenceNumber } from '../users/link-account'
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
 * Returns a function that adds a head, with a user account, above the only employee so far. Called again
 * after a failure, it continues with the head already created.
 */
export function headAdder(below: EmployeeRow, origin: Origin) {
  const create = createOnce({
    find: findEmployees,
    // No one else can have both the same email and the same number.
    known: () => [],
    create: async (employee: NewHead): Promise<{ id: Id }> =>
      (await $tenant.post('employee', { employee })).data.data,
    // Sends the current entries to the head that exists already, under its id, instead of posting
    // a second one.
    change: ({ id }, employee) => $tenant.put(path`employee/${id}`, { employee }),
  })
  const addAccount = accountAdder(true, origin)

  return async function add(
    form: NewHead,
    roles: readonly Id[],
    grants: readonly Grant[],
  ): Promise<MissingGrants> {
    const entity_id = origin.entity
    const refno = referenceNumber(form, entity_id)
    // `reporting_to: 0` means that the head reports to no one. These fields follow the form's, so
    // they win over any of the same name.
    const employee = { ...form, refno, entity_id, higher_position: true, reporting_to: 0, is_user: true }
    const { id } = await create(employee)
    // Runs again on each retry, which does no harm because it writes the same values.
    await $tenant.put(path`employee/${below.id}`, { employee: { reporting_to: id, higher_position: false } })

    const user = {
      name: form.name,
      email: form.email,
      roles,
      designation_id: form.designation_id,
      created_by: origin.user,
      emp_ref_no: refno,
      product_ids: grants.map(({ product_id }) => product_id),
      ...madeFor(origin),
      entity_id,
    }
    const head = { id, EmpNo: form.empno, refno, Name: form.name, Email: form.email }
    const { account, isNew } = await orLinkOwn(addAccount(user), head, origin)
    // Deliberately not awaited: it handles its own errors, so a failure here does not make `add`
    // fail.
    putAccountUnder(below, account)
    // Only a new account is given products. For an existing one that was linked, nothing is
    // granted and nothing is reported as missing.
    return { account, missing: isNew ? await grantProducts(account, grants, madeFor(origin)) : [] }
  }
}

/**
 * Makes the first employee's account report to that of the new head, because escalations follow the accounts.
 */
async function putAccountUnder(below: EmployeeRow, head: Account) {
  try {
    const account = await ownAccount({ id: below.id, email: below.Email })
    // Without an account of their own, the employee has nothing to move, and no message appears.
    if (account) await $tenant.put(path`users/${account.id}`, { user: { reporting_to_id: head.id } })
  } catch (error) {
    logFailure('Reporting line of an account', error)
    const what = `The user account of ${below.Name} does not report to ${head.name} yet.`
    global_push_toast('error', withReason(what, error), {
      name: 'Try again',
      run: () => putAccountUnder(below, head),
    })
  }
}
