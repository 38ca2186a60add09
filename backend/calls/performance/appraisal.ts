import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { chosen } from '../../engine/filters'
import { reportingLine, withAllBelow } from '../../engine/people'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { unguarded, visibility } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toBoolean, words } from '../../engine/values'
import { monthsOfYear, yearBefore, yearOf } from '../../mechanisms/appraisal-year'
import { change } from '../../mechanisms/change'
import { list } from '../../mechanisms/list'
import { addRow, changeRow } from '../../mechanisms/write'
import { findTable } from '../../tables'
import {
  type Asked,
  finalRater,
  JUDGEMENTS,
  ratedKpis,
  type Rater,
  raters,
  RATERS,
  ratersOf,
  ratingsOf,
  settle,
  topOf,
} from './rated-kpis'
import { earnedByRating, levelsOf } from './rating-pay'
import { rounded } from './scorecard'

const ratings = findTable('emp_appraisal_details')
/** Who may rate whom follows from the employee's record, not from roles. */
const rated = unguarded(ratings)

export const appraisalCalls: Calls = {
  'GET on_load_to_suggested_rating_tables': ({ query }) => {
    query.passOver('entity_id')
    return { data: [] }
  },
  'GET performance_max_rating': ({ records, query }) => {
    const levels = records.where('performance_rating', { active: true, entity_id: query.one('entity_id') })
    const highest = levels.toSorted((one, other) => topOf(one) - topOf(other)).at(-1)
    return { data: highest ? [{ maxrating: highest.rating }] : [] }
  },
  'GET tenant_masters': list('tenant_masters', {
    by: 'active type entity_id',
    answers: 'self_rating app1_rating app2_rating',
  }),
  'GET updatefalse_emp_appraisal_details': (call) => {
    const employee = call.records.get('employee', call.query.one('employee_id'))
    if (!employee || !isRater(call, employee, 'self'))
      throw new Refusal(403, 'These are not your own ratings')
    const period = { ...periodOf(call), active: true }
    const isRatedByOthers = call.records
      .where('emp_appraisal_details', period)
      .some((row) => raters.some((key) => key !== 'self' && isFilled(row[`${key}_status`])))
    if (isRatedByOthers) throw new Refusal(422, 'Others have already rated this period')
    if (withStages(call, employee, period).self_status_AppDetails)
      throw new Refusal(422, 'This period has been submitted')
    return change('emp_appraisal_details', {
      by: 'year apptype=app_type appflag=app_flag entity_id employee_id=emp_id',
      where: { active: true },
      set: { active: false },
    })(call)
  },
  // A KPI has one record for each period, though several pages are open or an answer was lost.
  'POST emp_appraisal_details': (call) => {
    const { emp_id, kpi_id, year, app_type, app_flag } = checkRater(call)
    const known = call.records
      .where('emp_appraisal_details', { emp_id, year, app_type, app_flag, active: true })
      .find((row) => same(row.kpi_id, kpi_id))
    const row = known ? changeRating(call, known.id) : addRow(call, rated, call.body)
    settle(call.records, row)
    return { data: row }
  },
  'PUT emp_appraisal_details/:id': (call) => {
    const sent = checkRater(call)
    const stored = call.records.need('emp_appraisal_details', call.path.id)
    // A rating belongs to its employee, KPI and period for good.
    if (['emp_id', 'kpi_id', 'year', 'app_type', 'app_flag'].some((name) => !same(sent[name], stored[name])))
      throw new Refusal(422, 'This is the rating of something else')
    const row = changeRating(call, stored.id)
    settle(call.records, row)
    return { data: row }
  },
  'GET usp_view_scorecard_Manual': (call) => {
    const { records, query } = call
    const period = periodOf(call)
    checkReader(call, period.emp_id)
    return { data: ratedKpis(records, query.one('entity_id'), period, query.one('rating_sept_id')) }
  },

  'GET toCheckReporteesEmployee': (call) => ({
    data: call.records
      .where('employee', { reporting_to: call.query.one('logged_emp_id'), active: true })
      .filter(({ entity_id }) => same(entity_id, call.query.one('entity_id')))
      .map(({ id, name, last_name }) => ({ id, name, last_name })),
  }),
  'GET employees_filter_by_logged_emp_id': (call) => ({
    data: visibleTo(call).map(({ id, name, last_name }) => ({
      id,
      name: [name, last_name].filter(Boolean).join(' '),
    })),
  }),
  // Whom the employee rates in the role asked for.
  'GET ratingAppraisalCheck': (call) => {
    const rater = raters[Number(call.query.one('personType'))] ?? 'self'
    const employee = call.query.one('employee_id')
    checkReader(call, employee)
    const people = inPlace(call).filter((row) => same(row[RATERS[rater]], employee))
    const period = periodOf(call)
    return { data: people.map((person) => withStages(call, person, { ...period, emp_id: person.id })) }
  },
  'GET scoreNowcheckingratingAppraisal': (call) => {
    const { records, query } = call
    const period = periodOf(call)
    checkReader(call, period.emp_id)
    return {
      scorecard: records
        .where('emp_appraisal_details', { ...period, active: true })
        .map(({ self_status, app1_status, app2_status }) => ({ self_status, app1_status, app2_status })),
      launchapp: openedCycles(call, period, raters[Number(query.one('personType'))]),
      tbd_emps_tbd: records.where('employee', { active: true }).map(({ id }) => ({ id })),
    }
  },
  // A period is over once its last rater has submitted it.
  'GET getCompletedAppraisalRating': (call) => {
    checkReader(call, call.query.one('logged_emp_id'))
    const rows = visibleTo(call).flatMap((employee) => {
      return ratedPeriods(call, employee).filter((found) =>
        finalRater(
          call.records,
          employee,
          ratingsOf(call.records, found),
          (key) => found[`${key}_status_AppDetails`] === 1,
        ),
      )
    })
    return { data: rows }
  },
  'GET get_emp_appraisaltrend': (call) => {
    const { query } = call
    const [year] = chosen('year_id', query.list('year_id'))
    const line = call.user.may('SCN_APPRISALTRENDREPORT', 'landing') ? null : reportingLine(call)
    const levels = levelsOf(call.records, query.one('entity_id'))
    // Those who see how everybody is rated may still not know what everybody earns.
    const isOpen = visibility(call, findTable('incentive_detail'))
    const amountsOf = (found: Record<string, unknown>) => {
      const person = call.records.need('employee', found.id)
      const policies = call.records.holding('incentive_detail', 'employee_id', person.id).filter(isOpen)
      const earned = earnedByRating(call.records, person, { policies, levels }, found, 'AppraisalBased')
      return {
        suggested_inc_amt: earned?.suggested_incentive_amount ?? null,
        app_self_inc_amt: earned?.app_self_inc_amt ?? null,
        final_incentive_amount: earned?.final_incentive_amount ?? null,
      }
    }
    const [person, designation] = ['employee_id', 'designation_id'].map(
      (key) => chosen(key, query.list(key))[0],
    )
    const rows = inPlace(call)
      .filter(({ id }) => !line || line.has(id))
      .filter(({ id }) => !person || same(id, person))
      .filter(({ designation_id }) => !designation || same(designation_id, designation))
      .flatMap((employee) =>
        ratedPeriods(call, employee).filter((found) => !year || found.year_AppDetails === year),
      )
      .map((found) => ({
        id: found.id,
        year: found.year_AppDetails,
        app_flag: found.app_flag_AppDetails,
        emp_full_name: [found.name, found.last_name].filter(Boolean).join(' '),
        emp: found.name,
        department: found.department_name,
        department_id: found.department_id,
        designation: found.designation_name,
        designation_id: found.designation_id,
        suggested_w_a_s_rating: found.suggested_rating,
        self_rating: found.self_rating,
        app1_rating: found.app1_rating,
        app2_rating: found.app2_rating,
        reviewer_rating: found.reviewer_rating,
        ...amountsOf(found),
      }))
    return pageOf(call, rows)
  },
  'GET view_Emp_Appraisal_details': (call) => {
    const { records, query } = call
    const [emp_id, app_flag, year] = ['employee_id', 'appflag', 'year'].map((key) => query.one(key))
    checkReader(call, emp_id)
    const employee = records.get('employee', emp_id)
    const stored = records.where('emp_appraisal_details', { emp_id, app_flag, year, active: true })
    const period = { emp_id, year, app_flag, app_type: stored[0]?.app_type }
    const kpis = ratedKpis(records, query.one('entity_id'), period)
    return {
      data: stored.map((row) => {
        const kpi = records.get('tbl_kpi_additions', row.kpi_id)
        return {
          id: row.id,
          app_flag,
          year,
          employee_no: employee?.empno ?? null,
          emp_full_name: [employee?.name, employee?.last_name].filter(Boolean).join(' '),
          kpi_full_name: [kpi?.kpi_code, kpi?.kpi_name].filter(Boolean).join(' - '),
          suggested_rating: kpis.find(({ kpi_id }) => same(kpi_id, row.kpi_id))?.suggested_Rating ?? null,
          ...Object.fromEntries(
            raters.flatMap((key) =>
              ['rating', 'remarks'].map((name) => [`${key}_${name}`, row[`${key}_${name}`] ?? null]),
            ),
          ),
        }
      }),
    }
  },
}

const periodOf = ({ query }: Call): Asked => ({
  emp_id: query.one('employee_id'),
  year: query.one('year'),
  app_type: query.one('apptype'),
  app_flag: query.one('appflag'),
})

/** The employees of the department and sub-department asked for. */
function inPlace({ records, query }: Call) {
  const department_id = chosen('department_id', query.list('department_id'))[0]
  const subdepartment_id = ['sub_department_id', 'subdepartment_id'].flatMap((key) =>
    chosen('subdepartment_id', query.list(key)),
  )[0]
  return records.where('employee', {
    active: true,
    entity_id: query.one('entity_id'),
    ...(department_id ? { department_id } : {}),
    ...(subdepartment_id ? { subdepartment_id } : {}),
  })
}

/** One page of the rows that hold the text asked for, and all of them. */
function pageOf({ query }: Call, rows: Record<string, unknown>[]) {
  const [text = ''] = chosen('at_search', query.list('at_search'))
  const found = text
    ? rows.filter((row) => JSON.stringify(row).toLowerCase().includes(text.toLowerCase()))
    : rows
  const [page, size] = [Number(query.one('page') ?? 1), Number(query.one('size') ?? 10)]
  return { data: found.slice((page - 1) * size, page * size), total_data: found }
}

type RatedPeriod = Record<string, unknown>

/** Whatever a rated period is worked out from. */
const SOURCES = words(`
  emp_appraisal_details employee department designation employee_kpis tbl_kpi_additions set_weightages
  set_target monthly_target daily_target monthly_actual daily_actual performance_rating appraisal_config
`)

/** The periods in which somebody has rated an employee. */
export function ratedPeriods(call: Call, employee: Row): RatedPeriod[] {
  const stored = call.records.where('emp_appraisal_details', { emp_id: employee.id, active: true })
  const periods = new Map(stored.map((row) => [`${row.year} ${row.app_type} ${row.app_flag}`, row]))
  return [...periods.values()].map(({ year, app_type, app_flag }) =>
    Object.assign({}, withStages(call, employee, { emp_id: employee.id, year, app_type, app_flag }), {
      app_flag_AppDetails: app_flag,
      year_AppDetails: year,
    }),
  )
}

/** An employee with everybody below and everybody rated by them, narrowed by place and person. */
function visibleTo(call: Call) {
  const { records, query } = call
  const viewer = query.one('logged_emp_id')
  const line = withAllBelow(records, 'employee', 'reporting_to', records.where('employee', { id: viewer }))
  const [asked] = chosen('employee_id', query.list('employee_id'))
  return inPlace(call).filter(
    (person) =>
      (line.has(person.id) || raters.some((key) => same(person[RATERS[key]], viewer))) &&
      (!asked || same(person.id, asked)),
  )
}

/** An employee with the raters, their weighted ratings of the period and how far each has come. */
function withStages({ records, query }: Call, employee: Row, period: Asked): RatedPeriod {
  const entity = query.one('entity_id')
  // Lists and reports ask for those of everybody, again and again.
  const known = records.kept(`ratings in ${entity}`, SOURCES, () => new Map<string, RatedPeriod>())
  const key = [employee.id, period.year, period.app_type, period.app_flag].join(' ')
  const stages = known.get(key) ?? readStages(records, entity, employee, period)
  known.set(key, stages)
  return stages
}

function readStages(records: Records, entity: unknown, employee: Row, period: Asked): RatedPeriod {
  const rows = ratedKpis(records, entity, period)
  const counted = rows.filter(({ set_weightage_original }) => Number(set_weightage_original) > 0)
  const nameOf = (id: unknown) => {
    const person = records.get('employee', id)
    return person ? [person.name, person.last_name].filter(Boolean).join(' ') : null
  }
  const total = (rating: string, weightage: string) => {
    const given = counted.filter((row) => isFilled(row[rating]))
    if (!given.length) return null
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
    const isDone = counted.length && counted.every((row) => Number(row[`${key}_status`]) === 1)
    stages[`${key}_rating`] = total(`${key}_rating`, `${key}_weightage`)
    stages[`${key}_status_AppDetails`] = isDone ? 1 : 0
  }
  return stages
}

/** The launched cycles of a period in which a rater can already rate. */
function openedCycles({ records, query, now }: Call, { year, app_type, app_flag }: Asked, rater?: Rater) {
  const entity_id = query.one('entity_id')
  const current = yearOf(now, monthsOfYear(records, entity_id))
  const place = { entity_id, active: true }
  const hasPassed = (day: unknown) => String(day).slice(0, 10) < toDay(now)
  const reviews = records.where('appraisalperiod', { ...place, flag: app_flag, type: app_type, year })
  if (
    rater === 'reviewer' &&
    reviews.some((one) => one.reviewer_from_date && !hasPassed(one.reviewer_from_date))
  )
    return []
  return records
    .where('appraisal', { ...place, app_type, appr_period: app_flag, app_openflag: 1 })
    .filter(
      ({ app_cyc_flg, self_start_dt }) =>
        same(app_cyc_flg === 'Last year' ? yearBefore(current) : current, year) && hasPassed(self_start_dt),
    )
    .map(({ id }) => ({ id }))
}

const isFilled = (status: unknown) => status !== null && status !== undefined && status !== ''

/** Whether the signed-in employee has a role for somebody. */
const isRater = ({ records, user }: Call, employee: Row, key: Rater) => {
  const { emp_ref_no } = user.record
  const own = emp_ref_no ? records.holding('employee', 'refno', emp_ref_no) : []
  return own.some(({ id }) => same(id, employee[RATERS[key]]))
}

/** Ratings are read by the employee, by those who rate, by the heads above and by administrators. */
function checkReader(call: Call, id: unknown) {
  const employee = call.records.get('employee', id)
  if (call.user.administrator || (employee && reportingLine(call).has(employee.id))) return
  if (!employee || !raters.some((key) => isRater(call, employee, key)))
    throw new Refusal(403, 'These ratings are not open to you')
}

/** Every rater writes only the ratings of the own role. */
function checkRater(call: Call) {
  const sent = (call.body.emp_appraisal_details ?? {}) as Record<string, unknown>
  const employee = call.records.get('employee', sent.emp_id)
  const keys = raters.filter((key) => Object.keys(sent).some((name) => name.startsWith(`${key}_`)))
  if (!employee || !keys.length || keys.some((key) => !isRater(call, employee, key)))
    throw new Refusal(403, 'This is the rating of somebody else')
  if (sent.active !== undefined && !toBoolean(sent.active))
    throw new Refusal(422, 'A rating is not taken back')
  checkTurn(call, employee, keys, sent)
  return sent
}

/** What has been submitted stands; it may come again, as the first answer can have been lost. */
function changeRating(call: Call, id: number) {
  const sent = call.body.emp_appraisal_details as Record<string, unknown>
  const stored = call.records.need('emp_appraisal_details', id)
  const isSubmitted = raters.some(
    (key) => sent[`${key}_rating`] !== undefined && Number(stored[`${key}_status`]) === 1,
  )
  const isChanged = [...JUDGEMENTS, 'set_weightage'].some(
    (name) => sent[name] !== undefined && !same(stored[name], sent[name]),
  )
  if (isSubmitted && isChanged) throw new Refusal(422, 'This rating has been submitted')
  return changeRow(call, rated, id, call.body)
}

/** Nobody rates before those have submitted who rate earlier. */
function checkTurn({ records }: Call, employee: Row, keys: Rater[], sent: Record<string, unknown>) {
  const { emp_id, year, app_type, app_flag } = sent
  const rows = records.where('emp_appraisal_details', { emp_id, year, app_type, app_flag, active: true })
  const order = ratersOf(records, employee)
  const earlier = keys.flatMap((key) => order.slice(0, Math.max(order.indexOf(key), 0)))
  // KPIs that somebody has got since are rated without the earlier ones.
  const isDone = (key: Rater) => {
    const stages = rows.map((row) => row[`${key}_status`]).filter(isFilled)
    return stages.length > 0 && stages.every((status) => Number(status) === 1)
  }
  if (!earlier.every(isDone)) throw new Refusal(422, 'Somebody else rates first')
}
