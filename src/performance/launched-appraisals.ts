import { reactive } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { ifListed } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import type { LaunchedPeriod } from './appraisal/rating/period'

/**
 * Checks whether employees have a launched appraisal that the reviewer has not finished. Until then, their
 * assignments cannot be deleted, and the dates of their weightages cannot be changed.
 */
export function useLaunchedAppraisals() {
  const unfinished = reactive(new Map<string, LaunchedPeriod[]>())
  const asked = new Set<string>()

  async function read(employee_id: Id) {
    const params = { entity_id: session.text('ENTITY_ID'), employee_id }
    const answer = await ifListed($tenant.get('launchedAppsforAppraisal', { params }))
    const periods = answer ? listOf<LaunchedPeriod>(answer) : []
    unfinished.set(
      String(employee_id),
      periods.filter(({ reviewer_status }) => Number(reviewer_status) !== 1),
    )
  }

  /**
   * Whether an employee has such an appraisal that matches `counts`. Also true until the appraisals are loaded,
   * which the first call for an employee starts.
   */
  function isLaunched(employee_id: Id, counts: (period: LaunchedPeriod) => boolean = () => true) {
    const key = String(employee_id)
    if (!asked.has(key)) {
      asked.add(key)
      read(employee_id).catch((error: unknown) => {
        logFailure('Launched appraisals', error)
        asked.delete(key)
      })
    }
    return unfinished.get(key)?.some(counts) ?? true
  }
  return { isLaunched, isKnown: (employee_id: Id) => unfinished.has(String(employee_id)) }
}
