import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { answerOr } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'

interface Numbered {
  /** Missing for an employee who has not been saved yet. */
  id?: Id
  empno: string
  refno?: string | null
}

/**
 * Returns the number that links an employee to their user account. If none has been entered, it consists of
 * the employee number, the company and the employee's id: other companies may use the same numbers, and a
 * corrected number may be given to someone else.
 */
export const referenceNumber = ({ refno, empno, id }: Numbered, company: Id) =>
  refno || [empno, company, id].filter(Boolean).join('-')

type Place = Partial<Record<'branch' | 'department' | 'subdepartment' | 'designation', Id | null>>
type AccountPlace = { [Part in keyof Place as `${Part}_id`]: Place[Part] }

/**
 * Returns the employee's department, branch and designation for a user account that has no department, such as
 * the first administrator's. Without one, the user is missing from the lists of their department. Empty if the
 * account has a department, or if a record cannot be loaded.
 */
async function placeFor(account: Id, employee: Id): Promise<AccountPlace> {
  return answerOr({}, async () => {
    const user: AccountPlace = (await $tenant.get(path`users/${account}`)).data.data
    if (user.department_id) return {}
    const { branch, department, subdepartment, designation }: Place = (
      await $tenant.get(path`employee/${employee}`)
    ).data.data
    if (!department) return {}
    return {
      department_id: department,
      subdepartment_id: subdepartment,
      ...(!user.branch_id && branch && { branch_id: branch }),
      ...(!user.designation_id && designation && { designation_id: designation }),
    }
  })
}

/** Links a user account to an employee through their reference number, and fills in a missing department. */
export const saveReference = async (account: Id, employee: Id, emp_ref_no: string) =>
  $tenant.put(path`users/${account}`, { user: { emp_ref_no, ...(await placeFor(account, employee)) } })

/** Links an employee to a user account that already exists. The account keeps its roles and products. */
export async function linkAccount(employee: Numbered & { id: Id }, account: Id, company: Id) {
  const refno = referenceNumber(employee, company)
  await saveReference(account, employee.id, refno)
  await $tenant.put(path`employee/${employee.id}`, {
    employee: { is_user: true, ...(!employee.refno && { refno }) },
  })
}

/** Warns that an employee was linked to an inactive user account, and names its owner. */
export async function noteInactive(account: Id, email: string) {
  try {
    const params = { active: false, entity_id: session.text('ENTITY_ID') }
    const users = await rowsOrNone<{ id: Id; name: string }>($tenant.get('users', { params }))
    const holder = users.find(({ id }) => sameId(id, account))
    if (!holder) return
    const whose = `${email} belongs to the inactive user account of ${holder.name}.`
    global_push_toast('warning', `${whose} It can be activated in "Users".`)
  } catch (error) {
    logFailure('Inactive users', error)
  }
}
