/*
 * Turns an employee's KPI ratings into one summary per appraisal period: a weighted total for each
 * rater and whether that rater has submitted everything. ratedPeriods finds the distinct periods
 * among the stored rows and passes each to withStages, which answers from a cache or lets
 * readStages calculate the summary from ratedKpis. The entity comes from the query, not from the
 * employee, and is part of the cache's name.
 */
import type { Call } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { fullName } from '../../engine/people'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { words } from '../../engine/values'
import { type Asked, ratedKpis, raters } from './rated-kpis'
import { rounded } from './results'

type RatedPeriod = Record<string, unknown>

/** The tables that rated periods are calculated from. */
const SOURCES = words(`
  emp_appraisal_details employee department designation employee_kpis tbl_kpi_additions set_weightages
  set_target monthly_target daily_target monthly_actual daily_actual performance_rating month_master
`)

/** Returns the periods in which an employee was rated. */
export function ratedPeriods(call: Call, employee: Row): RatedPeriod[] {
  const stored = call.records.where('emp_appraisal_details', { emp_id: employee.id, active: true })
  // There is one stored row per KPI, so the key reduces them to one entry per period. Only the
  // three fields of the key are read from the row that remains.
  const periods = new Map(stored.map((row) => [`${row.year} ${row.app_type} ${row.app_flag}`, row]))
  return [...periods.values()].map(({ year, app_type, app_flag }) =>
    Object.assign({}, withStages(call, employee, { emp_id: employee.id, year, app_type, app_flag }), {
      app_flag_AppDetails: app_flag,
      year_AppDetails: year,
    }),
  )
}

/** Returns an employee with their raters, the weighted ratings in a period and who has submitted them. */
export function withStages({ records, query }: Call, employee: Row, period: Asked): RatedPeriod {
  const entity = query.one('entity_id')
  // Cached, because lists and reports need the ratings of all employees again and again.
  const known = records.kept(`ratings in ${entity}`, SOURCES, () => new Map<string, RatedPeriod>())
  // Daily targets count up to yesterday, so ratings can change overnight.
  const key = [employee.id, period.year, period.app_type, period.app_flag, toDay(records.now)].join(' ')
  const stages = known.get(key) ?? readStages(records, entity, employee, period)
  known.set(key, stages)
  // Callers share this object with the cache, so they must copy it before adding fields, as
  // ratedPeriods does.
  return stages
}

function readStages(records: Records, entity: unknown, employee: Row, period: Asked): RatedPeriod {
  const rows = ratedKpis(records, entity, period)
  // KPIs without weightage affect neither the totals nor whether a rater is done.
  const counted = rows.filter(({ set_weightage_original }) => Number(set_weightage_original) > 0)
  const nameOf = (id: unknown) => {
    const person = records.get('employee', id)
    return person ? fullName(person) : null
  }
  const total = (rating: string, weightage: string) => {
    const given = counted.filter((row) => isFilled(row[rating]))
    if (!given.length) return null
    // Ratings of 4 at 30 percent and 3 at 70 give 1.2 + 2.1 = 3.3. A rater's weightage that is
    // empty or 0 gives way to the original one. Unrated KPIs add nothing, and the others are not
    // scaled up for them.
    const scores = given.map((row) =>
      rounded((Number(row[rating]) / 100) * Number(row[weightage] || row.set_weightage_original)),
    )
    return rounded(scores.reduce((sum, score) => sum + score, 0))
  }
  const { id, empno, name, last_name, appraiser1, appraiser2, reviewer } = employee
  const { department_id, designation_id } = employee
  const stages: Record<string, unknown> = {
    id,
    empno,
    name,
    last_name,
    appraiser1,
    appraiser2,
    reviewer,
    department_id,
    designation_id,
    designation_name: records.get('designation', designation_id)?.name ?? null,
    department_name: records.get('department', department_id)?.name ?? null,
    appraiser1_name: nameOf(appraiser1),
    appraiser2_name: nameOf(appraiser2),
    reviewer_name: nameOf(reviewer),
    suggested_rating: total('suggested_Rating', 'self_weightage'),
  }
  for (const key of raters) {
    // The length is checked because every() is true for an empty list, which would mark a period
    // without weighted KPIs as submitted.
    const isDone = counted.length && counted.every((row) => Number(row[`${key}_status`]) === 1)
    stages[`${key}_rating`] = total(`${key}_rating`, `${key}_weightage`)
    stages[`${key}_status_AppDetails`] = isDone ? 1 : 0
  }
  return stages
}

/**
 * A rating of 0 counts as filled.
 */
export const isFilled = (status: unknown) => status !== null && status !== undefined && status !== ''
