import { reactive } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { ifListed } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import type { LaunchedPeriod } from './appraisal/rating/period'

/**
 * Returns a function that checks whether an employee has a launched appraisal that the reviewer has not finished.
 * Until then, their assignments cannot be deleted, and the dates of their weightages cannot be changed. It returns
 * true until this is known. The appraisals are loaded when an employee is first asked for. It ignores appraisals
 * that do not match `counts`.
 */
export function useLaunchedAppraisals(counts: (period: LaunchedPeriod) => boolean = () => true) {
  const answers = reactive(new Map<string, boolean>())
  const asked = new Set<string>()

  async function read(employee_id: Id) {
    const params = { entity_id: session.text('ENTITY_ID'), employee_id }
    const answer = await ifListed($tenant.get('launchedAppsforAppraisal', { params }))
    const periods = answer ? listOf<LaunchedPeriod>(answer) : []
    answers.set(
      String(employee_id),
      periods.some((period) => Number(period.reviewer_status) !== 1 && counts(period)),
    )
  }

  return (employee_id: Id) => {
    const key = String(employee_id)
    if (!asked.has(key)) {
      asked.add(key)
      read(employee_id).catch((error: unknown) => {
        logFailure('Launched appraisals', error)
        asked.delete(key)
      })
    }
    return answers.get(key) ?? true
  }
}
