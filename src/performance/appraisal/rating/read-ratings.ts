import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { isBlank, type Id } from '@/kit/values/ids'
import { fixedKpiOrder, ratingSet, type RatingLevel } from '../../scorecard/rating-set'
import { periodKey, type LaunchedPeriod } from './period'
import { ratedRows, upperBound, type RatedRow } from './rated-rows'
import type { RatedBy } from './raters'

export interface RatedEmployee extends RatedBy {
  id: Id
  name: string | null
  last_name: string | null
  designation_name: string | null
  department: Id | null
  department_name: string | null
  email: string | null
}

/** What is needed to rate an employee: the level whose targets apply, and the highest rating. */
export interface Measure {
  employee: RatedEmployee
  level: Id | null
  bound: number
}

/**
 * Loads what is needed to rate an employee. With `needsLevel`, it throws if the department's level cannot be
 * loaded, rather than show the targets of a different level.
 */
export async function readMeasure(id: Id, { needsLevel = false } = {}): Promise<Measure> {
  const entity_id = session.text('ENTITY_ID')
  const list = <Row>(address: string, params?: object) =>
    rowsOrNone<Row>($tenant.get(address, { params })).catch((error): Row[] => {
      logFailure(address, error)
      return []
    })
  const [answer, levels, bounds] = await Promise.all([
    $tenant.get<{ data: Omit<RatedEmployee, 'id'> }>(path`employee/${id}`),
    list<RatingLevel>('performance_rating', { active: 'true', entity_id }),
    list<{ maxrating: string }>('performance_max_rating', { entity_id }),
  ])
  // The server may leave out the id.
  const employee = { ...answer.data.data, id }
  const base = isBlank(employee.department)
    ? null
    : await rowsOrNone<{ rating: Id | null }>(
        $tenant.get(path`get_dept_base_rating/${employee.department!}/${entity_id}`),
      ).catch((error) => {
        if (needsLevel) throw error
        logFailure('Level of the department', error)
        return null
      })
  const rising = levels.toSorted((one, other) => Number(one.rating) - Number(other.rating) || 0)
  return {
    employee,
    level: base ? ratingSet(rising, base).rating_id : null,
    bound: upperBound(bounds[0]?.maxrating),
  }
}

/** Loads the KPIs of a period with the ratings of all raters. */
export async function readRatings({ employee, level }: Measure, period: Parameters<typeof periodKey>[0]) {
  const params = {
    ...periodKey(period),
    employee_id: employee.id,
    ...(level ? { rating_sept_id: level } : {}),
    entity_id: session.text('ENTITY_ID'),
  }
  const rows = await rowsOrNone<RatedRow>($tenant.get('usp_view_scorecard_Manual', { params }))
  const first = fixedKpiOrder(session.text('domain'), employee.department_name ?? '')
  return ratedRows(rows, first)
}

export type { LaunchedPeriod }
