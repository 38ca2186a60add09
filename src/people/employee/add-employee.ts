import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Id } from '@/kit/values/ids'
import { createOnce } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { global_push_toast } from '@/kit/messages/toast'
import { newEmployee, type NewEmployeeContext } from './employee-body'
import type { EmployeeForm } from './employee-form'
import { employeeNumber, isNumberTaken } from './employee-number'
import { findEmployees } from './find-employee'

export interface AddContext extends Omit<NewEmployeeContext, 'entity' | 'isUser'> {
  /** The id that the next employee was expected to get when the number was proposed. */
  expectedId: number | null
  /** The user account that already bears the employee's e-mail. */
  account: Id | null
}

/**
 * Adds one employee. When a step fails, the next try goes on with the employee already created and writes to it
 * what has been changed in the form since. Answers the employee's number.
 */
export function employeeAdder() {
  const create = createOnce({
    find: findEmployees,
    // Nobody shares both e-mail and number.
    known: () => [],
    create: async (employee: ReturnType<typeof newEmployee>): Promise<{ id: Id; refno?: string }> =>
      (await $tenant.post('employee', { employee })).data.data,
    change: ({ id }, employee) => $tenant.put(path`employee/${id}`, { employee }),
  })
  let isLinked = false

  async function add(form: EmployeeForm, { expectedId, account, ...context }: AddContext) {
    const entity = session.text('ENTITY_ID')
    const record = newEmployee(form, { ...context, entity, isUser: account !== null })
    const { id, refno } = await create(record)
    if (account !== null && !isLinked) {
      linkAccount(account, refno || record.refno)
      isLinked = true
    }

    const isProposal = expectedId !== null && record.empno === employeeNumber(expectedId)
    const ownNumber = isProposal ? employeeNumber(Number(id)) : record.empno
    const empno = (await isNumberTaken(ownNumber, id)) ? record.empno : ownNumber
    if (empno !== record.empno) await $tenant.put(path`employee/${id}`, { employee: { empno } })

    if (record.tbd_id !== null)
      await $tenant.get('user_reporting_update_tbd', {
        params: { users_id: account, tbd_id: record.tbd_id, emp_id: id, entity },
      })
    return empno
  }

  /** `stored` answers the employee whom an earlier try has created after all. */
  return Object.assign(add, { stored: create.stored })
}

/** The account and the employee find each other by the reference number. */
function linkAccount(account: Id, emp_ref_no: string | null) {
  $tenant.put(path`users/${account}`, { user: { emp_ref_no } }).catch((error) => {
    logFailure('Add employee', error)
    global_push_toast('error', 'The employee was added, but not linked to the user account')
  })
}
