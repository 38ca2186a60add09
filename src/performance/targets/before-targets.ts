import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { wasRejected } from '@/kit/requests/rejections'
import type { TargetChoice } from './target-bodies'
import type { AssignedTarget } from './target-record'

/**
 * A request that some changes send before they save a target. If it fails, the save continues. Returns a
 * message about what is lost because of it, to show if no new target is saved.
 */
export type Preparation = (loaded: readonly AssignedTarget[], choice: TargetChoice) => Promise<string>

/** Sends a request, and returns whether it may have been carried out. */
const send = (address: string, params: object) =>
  $tenant.get(address, { params }).then(
    () => true,
    (error) => {
      logFailure(address, error)
      return !wasRejected(error)
    },
  )

export const endYear: Preparation = async (loaded, { year, from }) => {
  await send('update_set_target_with_year', {
    emp_id: loaded.map(({ employee_id }) => employee_id),
    kpi_id: loaded.map(({ kpi_id }) => kpi_id),
    year,
    entity_id: session.text('ENTITY_ID'),
    effective_to: from,
  })
  return ''
}

export const deactivateActuals: Preparation = async ([first], { year }) => {
  const question = { emp_id: first?.employee_id, kpi_id: first?.kpi_id, active_year: year }
  const isDone = await send('monthly_actual_inactive', question)
  return isDone ? `The actuals entered for ${year} no longer count.` : ''
}
