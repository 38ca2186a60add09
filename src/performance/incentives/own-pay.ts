import { ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'

/**
 * Returns a function that checks whether an employee is the user, who may not set their own pay. Users who
 * report to no one may do so, once this is known.
 */
export function useOwnPay() {
  const own = session.text('LOGGED_EMP_ID')
  const hasHead = ref(Number(own) > 0)

  async function readHead() {
    const { data } = await $tenant.get<{ data?: { reporting_to?: Id | null } }>(path`employee/${own}`)
    const head = data.data?.reporting_to
    hasHead.value = head === undefined || Number(head) > 0
  }
  if (hasHead.value) readHead().catch((error: unknown) => logFailure('Head of the user', error))

  return (employee_id: Id | null | undefined) => hasHead.value && sameId(employee_id, own)
}
