import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { inBatches } from '@/kit/requests/batches'
import type { Id } from '@/kit/values/ids'
import { firstBy, onlyPairs, type Pair } from '../targets/read-targets'
import type { LoadedActuals, SelfRating } from './actual-record'
import type { StoredDay } from './daily-actuals'

export interface ReadActuals {
  data: LoadedActuals[]
  self_rating: SelfRating[]
}

const namesOf = (pairs: readonly Pair[]) => ({
  props_employeeId: pairs.map(({ employee_id }) => employee_id),
  props_kpiId: pairs.map(({ kpi_id }) => kpi_id),
})

/** Loads the targets and actuals of a year for some employee KPIs, or for all KPIs of one employee. */
export async function readActuals(year: string, whose: readonly Pair[] | Id): Promise<ReadActuals> {
  const ask = async (names: object): Promise<ReadActuals> => {
    const params = { entity_id: session.text('ENTITY_ID'), active_year: year, ...names }
    const { data: answer } = await $tenant.get('get_load_targets_actuals', { params })
    return { data: answer?.data ?? [], self_rating: answer?.self_rating ?? [] }
  }
  if (!Array.isArray(whose)) {
    const { data, self_rating } = await ask({ emp_id: whose })
    return { data: firstBy(data, ({ target_kpi_id }) => String(target_kpi_id)), self_rating }
  }
  const pairs = whose as readonly Pair[]
  const answers = await Promise.all(inBatches(pairs).map((batch) => ask(namesOf(batch))))
  const named = answers
    .flatMap(({ data }) => data)
    .map((kpi) => ({ ...kpi, employee_id: kpi.origin_emp_id, kpi_id: kpi.origin_kpi_id }))
  return { data: onlyPairs(named, pairs), self_rating: answers.flatMap(({ self_rating }) => self_rating) }
}

/** Loads the daily targets and actuals of some employee KPIs. */
export async function readDays(
  year: string,
  whose: readonly Pair[],
  range: { from_date: string; to_date: string },
): Promise<StoredDay[]> {
  const answers = await Promise.all(
    inBatches(whose).map(async (pairs) => {
      const { data: answer } = await $tenant.get('get_load_Daily_targets_actuals', {
        params: { entity_id: session.text('ENTITY_ID'), active_year: year, ...namesOf(pairs), ...range },
      })
      const days: StoredDay[] = answer?.daily_target ?? []
      // Days without a target do not name their employee, so they cannot be filtered and are kept.
      const wanted = new Set(pairs.map(({ employee_id, kpi_id }) => `${employee_id} ${kpi_id}`))
      return days.filter(
        (day) => !day.target_emp_id || wanted.has(`${day.target_emp_id} ${day.target_kpi_id}`),
      )
    }),
  )
  return firstBy(answers.flat(), dayKey)
}

/** Days without a target have no ids, so the names tell them apart. */
const dayKey = (day: StoredDay) =>
  [day.target_emp_id, day.target_kpi_id, day.emp_full_name, day.assigned_kpi, day.target_freq_date].join()
