/*
 * Changes the reporting head of an employee, then starts two follow-ups: the user account and a
 * history entry. If the first request fails, the error reaches the caller and neither follow-up
 * starts. The caller does not wait for the follow-ups.
 */
import { fullName } from '@/frame/people/user-name'
import { $tenant } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { moveAccounts } from '@/people/users/move-account'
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
  const { id } = employee
  void moveAccounts([{ employee: { id, name: fullName(employee), email: moved.email }, head }])
  // The previous start date comes from the employee as it was before the change.
  void noteMove(moved, employee.effectivefrom, from)
}

async function noteMove(
  { id, ...fields }: MovedEmployee,
  effectivefrom: string | null,
  reporting_from: string,
) {
  // Nobody awaits this function, so an error has to be handled here. The given dates come after
  // the copied fields and therefore replace any of the same name.
  try {
    await $tenant.post('employee_histories', {
      employee_history: { ...fields, employee_id: id, effectivefrom, reporting_from },
    })
  } catch (error) {
    logFailure('History of a moved employee', error)
    global_push_toast('error', 'Employee history throws error')
  }
}
