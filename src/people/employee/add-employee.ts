import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Id } from '@/kit/values/ids'
import { createOnce } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { withReason } from '@/kit/requests/save-failure'
import { global_push_toast } from '@/kit/messages/toast'
import { handOverPosition } from '../users/create-user'
import { referenceNumber, saveReference } from '../users/link-account'
import { moveAccounts } from '../users/move-account'
import { newEmployee, type NewEmployeeContext } from './employee-body'
import type { EmployeeForm } from './employee-form'
import { employeeNumber, isNumberTaken } from './employee-number'
import { findEmployees } from './find-employee'

export interface AddContext extends Omit<NewEmployeeContext, 'entity' | 'isUser'> {
  /** The id that the new employee was expected to get when the number was proposed. */
  expectedId: number | null
  /** The user account that already has the employee's email. */
  account: Id | null
}

/**
 * Returns a function that adds an employee and returns their number. Called again after a failure, it
 * continues with the employee already created.
 */
export function employeeAdder() {
  const create = createOnce({
    find: findEmployees,
    // No one else can have both the same email and the same number.
    known: () => [],
    create: async (employee: ReturnType<typeof newEmployee>): Promise<{ id: Id }> =>
      (await $tenant.post('employee', { employee })).data.data,
    change: ({ id }, employee) => $tenant.put(path`employee/${id}`, { employee }),
  })
  let isLinked = false

  async function add(form: EmployeeForm, { expectedId, account, ...context }: AddContext) {
    const entity = session.text('ENTITY_ID')
    const record = newEmployee(form, { ...context, entity, isUser: account !== null })
    const { id } = await create(record)

    const isProposal = expectedId !== null && record.empno === employeeNumber(expectedId)
    const ownNumber = isProposal ? employeeNumber(Number(id)) : record.empno
    const empno = (await isNumberTaken(ownNumber, id)) ? record.empno : ownNumber
    const refno = referenceNumber({ id, refno: record.refno, empno }, entity)
    const isUnlinked = account !== null && !record.refno
    const employee = { ...(empno !== record.empno && { empno }), ...(isUnlinked && { refno }) }
    if (Object.keys(employee).length) await $tenant.put(path`employee/${id}`, { employee })
    if (account !== null && !isLinked) {
      void linkNewcomer(account, id, refno)
      const { name, email, reporting_to: head } = record
      void moveAccounts([{ employee: { id, name, email }, head }])
      isLinked = true
    }

    if (record.tbd_id !== null) {
      const position = { tbd_id: record.tbd_id, emp_id: id, entity: Number(entity) }
      if (account !== null) await handOverPosition({ users_id: account, ...position }, record.name)
      else await tryToHandOver(position)
    }
    return empno
  }

  /** `stored` returns the employee that an earlier attempt has created, if there is one. */
  return Object.assign(add, { stored: create.stored })
}

/** Hands over a position to an employee without an account. The server may reject that until "Add user". */
const tryToHandOver = (params: object) =>
  $tenant
    .get('user_reporting_update_tbd', { params })
    .catch((error) => logFailure('Reportees of a TBD position', error))

/** Saves the employee's reference number in the user account, which links the two. */
async function linkNewcomer(account: Id, employee: Id, emp_ref_no: string) {
  try {
    await saveReference(account, employee, emp_ref_no)
  } catch (error) {
    logFailure('Add employee', error)
    const what = 'The employee was added, but not linked to the user account.'
    global_push_toast('error', withReason(what, error))
  }
}
