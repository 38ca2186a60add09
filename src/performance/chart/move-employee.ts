import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { ownAccount } from '@/people/users/account-with'
import type { ChartEmployee } from './org-nodes'

interface MovedEmployee {
  id: Id
  email: string | null
  [field: string]: unknown
}

/** Moves an employee to a new head from a certain date on, then updates the user account and the history. */
export async function moveEmployee(employee: ChartEmployee, head: Id, from: string): Promise<void> {
  const { data } = await $tenant.put<{ data: MovedEmployee }>(path`employee/${employee.id}`, {
    employee: { reporting_to: head, effectivefrom: from },
  })
  const moved = data.data
  void moveAccount({ id: employee.id, email: moved.email }, head)
  void noteMove(moved, employee.effectivefrom, from)
}

async function moveAccount({ id, email }: Pick<MovedEmployee, 'id' | 'email'>, head: Id) {
  if (!email) return
  try {
    const account = await ownAccount({ id, email })
    if (!account) return
    const params = { entity_id: session.number('ENTITY_ID') }
    const { data } = await $tenant.get<{ data: { id?: Id } | null }>(path`get_report_id/${head}`, { params })
    const reporting_to_id = data.data?.id
    if (reporting_to_id) await $tenant.put(path`users/${account.id}`, { user: { reporting_to_id } })
  } catch (error) {
    logFailure('Account of a moved employee', error)
    global_push_toast('error', `The user account of ${email} still reports to the previous head`, {
      name: 'Try again',
      run: () => moveAccount({ id, email }, head),
    })
  }
}

async function noteMove(
  { id, ...fields }: MovedEmployee,
  effectivefrom: string | null,
  reporting_from: string,
) {
  try {
    await $tenant.post('employee_histories', {
      employee_history: { ...fields, employee_id: id, effectivefrom, reporting_from },
    })
  } catch (error) {
    logFailure('History of a moved employee', error)
    global_push_toast('error', 'Employee history throws error')
  }
}
