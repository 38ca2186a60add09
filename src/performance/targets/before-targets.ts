import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import type { TargetChoice } from './target-bodies'
import type { AssignedTarget } from './target-record'

/** Some changes begin with a word to the back end; they go on whatever it answers. */
export type Preparation = (loaded: readonly AssignedTarget[], choice: TargetChoice) => Promise<unknown>

const tell = (address: string, params: object) =>
  $tenant.get(address, { params }).catch((error) => logFailure(address, error))

export const endYear: Preparation = (loaded, { year, from }) =>
  tell('update_set_target_with_year', {
    emp_id: loaded.map(({ employee_id }) => employee_id),
    kpi_id: loaded.map(({ kpi_id }) => kpi_id),
    year,
    entity_id: session.text('ENTITY_ID'),
    effective_to: from,
  })

export const giveUpResults: Preparation = ([first], { year }) =>
  tell('monthly_actual_inactive', { emp_id: first?.employee_id, kpi_id: first?.kpi_id, active_year: year })
