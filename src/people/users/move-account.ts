import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { ownAccount } from './account-with'

interface MovedEmployee {
  id: Id
  name: string
  /** Loaded if it is missing. Null if the employee has none. */
  email?: string | null
}

/**
 * Makes an employee's user account report to that of the new head, because escalations and teams follow the
 * accounts. If this fails, the user can try again.
 */
export async function moveAccount(employee: MovedEmployee, head: Id): Promise<void> {
  const { id, name } = employee
  try {
    const email = employee.email === undefined ? await readEmail(id) : employee.email
    const account = email && (await ownAccount({ id, email }))
    if (!account) return
    const params = { entity_id: session.number('ENTITY_ID') }
    const { data } = await $tenant.get<{ data: { id?: Id } | null }>(path`get_report_id/${head}`, { params })
    const reporting_to_id = data.data?.id
    if (reporting_to_id) await $tenant.put(path`users/${account.id}`, { user: { reporting_to_id } })
  } catch (error) {
    logFailure('Account of a moved employee', error)
    global_push_toast('error', `The user account of ${name} still reports to the previous head`, {
      name: 'Try again',
      run: () => moveAccount(employee, head),
    })
  }
}

const readEmail = async (id: Id): Promise<string | null> =>
  (await $tenant.get(path`employee/${id}`)).data.data.email
