import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { Id } from '@/kit/values/ids'
import { onlyPairs, type Pair } from '../targets/read-targets'
import type { LoadedActuals, SelfRating } from './actual-record'

export interface ReadActuals {
  data: LoadedActuals[]
  self_rating: SelfRating[]
}

/** Targets and results of a year: of some employee KPIs, or of all that one employee has. */
export async function readActuals(year: string, whose: readonly Pair[] | Id): Promise<ReadActuals> {
  const ofPairs = Array.isArray(whose)
  const pairs = ofPairs ? (whose as readonly Pair[]) : []
  const { data: answer } = await $tenant.get('get_load_targets_actuals', {
    params: {
      entity_id: session.text('ENTITY_ID'),
      active_year: year,
      ...(ofPairs
        ? {
            props_employeeId: pairs.map(({ employee_id }) => employee_id),
            props_kpiId: pairs.map(({ kpi_id }) => kpi_id),
          }
        : { emp_id: whose }),
    },
  })
  const data: LoadedActuals[] = answer?.data ?? []
  const named = data.map((kpi) => ({ ...kpi, employee_id: kpi.origin_emp_id, kpi_id: kpi.origin_kpi_id }))
  return { data: ofPairs ? onlyPairs(named, pairs) : data, self_rating: answer?.self_rating ?? [] }
}
