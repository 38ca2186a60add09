/*
 * Handles the rating of employees on their KPIs by themselves, two appraisers and a reviewer. At
 * the centre is `scorecard`, which joins an employee's KPIs with the targets, results, weights and
 * stored ratings of one period. `withStages` condenses those rows into a weighted rating and a
 * status per role, and `ratedPeriods` does so for each period that has stored rows. `inPlace` and
 * `visibleTo` choose the employees for the larger lists. Weighted ratings are calculated on each
 * request and not stored, and the calls that write first check the signed-in employee's role.
 */
import type { Call, Calls } from '../engine/call'
import { toDay } from '../engine/dates'
import { chosen } from '../engine/filters'
import { Refusal } from '../engine/refusal'
import type { Records } from '../engine/records'
import type { Table } from '../engine/schema'
import { withAllBelow } from '../engine/scope'
import type { Row } from '../engine/store'
import { same } from '../engine/values'
import { closingMonths, monthField, monthsOfYear } from '../mechanisms/appraisal-year'
import { change } from '../mechanisms/change'
import { list } from '../mechanisms/list'
import { addRow, changeRow } from '../mechanisms/write'
import { findTable } from '../tables'

/**
 * The columns of this table carry the role as a prefix, such as `self_rating` or `app1_status`.
 */
const ratings = findTable('emp_appraisal_details')
/** Who may rate whom follows from the employee's record, not from roles. */
const rated: Table = { ...ratings, screen: undefined, personal: undefined }

/**
 * Maps a role to the employee column that names its rater; for `self` that is the employee's own
 * `id`. The keys are also the prefixes of the rating columns, so renaming one would break the
 * reads and the check in `checkRater`.
 */
const RATERS = { self: 'id', app1: 'appraiser1', app2: 'appraiser2', reviewer: 'reviewer' } as const

export const appraisalCalls: Calls = {
  'GET on_load_to_suggested_rating_tables': ({ query }) => {
    query.passOver('entity_id')
    return { data: [] }
  },
  'GET performance_max_rating': ({ records, query }) => {
    const levels = records.where('performance_rating', { active: true, entity_id: query.one('entity_id') })
    // Levels are ordered by the upper end of their range, so "81-100" comes after "61-80". Without
    // active levels the answer is an empty list.
    const highest = levels.toSorted((one, other) => topOf(one) - topOf(other)).at(-1)
    return { data: highest ? [{ maxrating: highest.rating }] : [] }
  },
  'GET tenant_masters': list('tenant_masters', {
    by: 'active type entity_id',
    answers: 'self_rating app1_rating app2_rating',
  }),
  'GET updatefalse_emp_appraisal_details': (call) => {
    // The check comes before the change: only the employee may withdraw these ratings. The rows
    // are kept but set inactive, and since the scorecard reads active rows only, they drop out of
    // it.
    const employee = call.records.get('employee', call.query.one('employee_id'))
    if (!employee || !isRater(call, employee, 'self'))
      throw new Refusal(403, 'These are not your own ratings')
    return change('emp_appraisal_details', {
      by: 'year apptype=app_type appflag=app_flag entity_id employee_id=emp_id',
      where: { active: true },
      set: { active: false },
    })(call)
  },
  'POST emp_appraisal_details': (call) => {
    // `rated` has no screen or personal setting, so this check has to come before the write.
    checkRater(call)
    return { data: addRow(call, rated, call.body) }
  },
  'PUT emp_appraisal_details/:id': (call) => {
    checkRater(call)
    return { data: changeRow(call, rated, call.path.id, call.body) }
  },
  'GET usp_view_scorecard_Manual': (call) => ({ data: scorecard(call, periodOf(call)) }),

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
    // `personType` is a position in this list: 1 means `app1`, which finds the employees whose
    // `appraiser1` is the given person.
    const role = (['self', 'app1', 'app2', 'reviewer'] as const)[Number(call.query.one('personType'))]!
    // In this call `employee_id` names the rater, not the person rated. `withStages` therefore
    // puts each found employee's own id into the period.
    const people = inPlace(call).filter((row) => same(row[RATERS[role]], call.query.one('employee_id')))
    call.query.passOver('appflag', 'apptype', 'year')
    return { data: people.map((employee) => withStages(call, employee)) }
  },
  'GET scoreNowcheckingratingAppraisal': (call) => {
    const { records, query, now } = call
    const { year, ...period } = periodOf(call)
    const rows = records.where('emp_appraisal_details', { ...period, year, active: true })
    // Days are compared as text, which works for dates written year first. An appraisal without a
    // start date never counts as open, because "null" sorts after any digit.
    const open = records
      .where('appraisal', { app_type: period.app_type, appr_period: period.app_flag, active: true })
      .filter(({ self_start_dt }) => String(self_start_dt) <= toDay(now))
    query.passOver('personType')
    return {
      scorecard: rows.map(({ self_status, app1_status, app2_status }) => ({
        ...{ self_status, app1_status, app2_status },
      })),
      launchapp: open.map(({ id }) => ({ id })),
      tbd_emps_tbd: records.where('employee', { active: true }).map(({ id }) => ({ id })),
    }
  },
  // A period is over once its last rater has submitted it.
  'GET getCompletedAppraisalRating': (call) => {
    const rows = visibleTo(call).flatMap((employee) => {
      // The reviewer comes last if there is one, otherwise the second appraiser, otherwise the
      // first. Someone with two appraisers and no reviewer is finished once `app2` has submitted.
      const last = employee.reviewer ? 'reviewer' : employee.appraiser2 ? 'app2' : 'app1'
      return ratedPeriods(call, employee).filter((found) => found[`${last}_status_AppDetails`] === 1)
    })
    return { data: rows }
  },
  'GET get_emp_appraisaltrend': (call) => {
    const { query } = call
    const [year] = chosen('year_id', query.list('year_id'))
    // Place, employee and designation are narrowed first, because `ratedPeriods` builds a complete
    // scorecard for each period of each remaining employee.
    const rows = inPlace(call)
      .filter((employee) => isAsked(call, 'employee_id', employee.id))
      .filter((employee) => isAsked(call, 'designation_id', employee.designation_id))
      .flatMap((employee) =>
        ratedPeriods(call, employee).filter((found) => !year || found.year_AppDetails === year),
      )
      .map((found) => ({
        ...{ id: found.id, year: found.year_AppDetails, app_flag: found.app_flag_AppDetails },
        emp_full_name: [found.name, found.last_name].filter(Boolean).join(' '),
        emp: found.name,
        ...{ department: found.department_name, department_id: found.department_id },
        ...{ designation: found.designation_name, designation_id: found.designation_id },
        suggested_w_a_s_rating: found.suggested_rating,
        ...{ self_rating: found.self_rating, app1_rating: found.app1_rating },
        ...{ app2_rating: found.app2_rating, reviewer_rating: found.reviewer_rating },
        ...{ suggested_inc_amt: 0, app_self_inc_amt: 0, final_incentive_amount: 0 },
      }))
    // The search runs on the finished rows, so it also finds names of departments and
    // designations, which the stored ratings don't hold.
    return pageOf(call, rows)
  },
  'GET view_Emp_Appraisal_details': ({ records, query }) => {
    const [emp_id, app_flag, year] = ['employee_id', 'appflag', 'year'].map((key) => query.one(key))
    query.passOver('entity_id')
    const employee = records.get('employee', emp_id)
    return {
      data: records.where('emp_appraisal_details', { emp_id, app_flag, year, active: true }).map((row) => {
        // The KPI may no longer be found; its name is then an empty text and the ratings are still
        // listed.
        const kpi = records.get('tbl_kpi_additions', row.kpi_id)
        return {
          ...{ id: row.id, app_flag, year, employee_no: employee?.empno ?? null },
          emp_full_name: [employee?.name, employee?.last_name].filter(Boolean).join(' '),
          kpi_full_name: [kpi?.kpi_code, kpi?.kpi_name].filter(Boolean).join(' - '),
          suggested_rating: null,
          ...Object.fromEntries(
            Object.keys(RATERS).flatMap((key) =>
              ['rating', 'remarks'].map((name) => [`${key}_${name}`, row[`${key}_${name}`] ?? null]),
            ),
          ),
        }
      }),
    }
  },
}

/** One employee in one period. */
type Asked = Record<'emp_id' | 'year' | 'app_type' | 'app_flag', unknown>

/**
 * Translates the names used in requests into the column names of `emp_appraisal_details`, so that
 * the result can serve directly as a condition for `where`.
 */
const periodOf = ({ query }: Call): Asked => ({
  emp_id: query.one('employee_id'),
  year: query.one('year'),
  app_type: query.one('apptype'),
  app_flag: query.one('appflag'),
})

/** The employees of the department and sub-department asked for. */
function inPlace({ records, query }: Call) {
  // Without a choice the test lets every row pass. The sub-department may arrive under either of
  // two names; the first value found counts.
  const wanted = (keys: string[], field: string, row: Row) => {
    const [id] = keys.flatMap((key) => chosen(field, query.list(key)))
    return !id || same(row[field], id)
  }
  return records
    .where('employee', { active: true })
    .filter(
      (row) =>
        same(row.entity_id, query.one('entity_id')) &&
        wanted(['department_id'], 'department_id', row) &&
        wanted(['sub_department_id', 'subdepartment_id'], 'subdepartment_id', row),
    )
}

const isAsked = ({ query }: Call, key: string, id: unknown) => {
  // Only the first chosen value counts, and no choice accepts everybody.
  const [wanted] = chosen(key, query.list(key))
  return !wanted || same(id, wanted)
}

/** One page of the rows that hold the text asked for, and all of them. */
function pageOf({ query }: Call, rows: Record<string, unknown>[]) {
  const [text = ''] = chosen('at_search', query.list('at_search'))
  const found = rows.filter((row) => JSON.stringify(row).toLowerCase().includes(text.toLowerCase()))
  // Page 2 with 10 rows a page gives the rows at positions 10 to 19. `total_data` holds all rows
  // found, not their number.
  const [page, size] = [Number(query.one('page') ?? 1), Number(query.one('size') ?? 10)]
  return { data: found.slice((page - 1) * size, page * size), total_data: found }
}

/** The periods in which somebody has rated an employee. */
export function ratedPeriods(call: Call, employee: Row) {
  // The scorecard behind `withStages` still reads `entity_id` from the request, so the months of
  // each period depend on the query of whoever calls this.
  const stored = call.records.where('emp_appraisal_details', { emp_id: employee.id, active: true })
  // Ratings are stored per KPI, so one period usually has several rows. The map leaves one entry
  // per year, type and flag: five KPIs rated for the same quarter give one period.
  const periods = new Map(stored.map((row) => [`${row.year} ${row.app_type} ${row.app_flag}`, row]))
  return [...periods.values()].map(({ year, app_type, app_flag }) => ({
    ...withStages(call, employee, { emp_id: employee.id, year, app_type, app_flag }),
    ...{ app_flag_AppDetails: app_flag, year_AppDetails: year },
  })) as Record<string, unknown>[]
}

/** An employee with everybody below, narrowed by place and person. */
function visibleTo(call: Call) {
  const { records, query } = call
  // The head is looked up even if inactive, but the result holds active employees only, since it
  // is drawn from `inPlace`. An unknown id leaves nobody at the head.
  const head = records.where('employee', { id: query.one('logged_emp_id') })
  const line = withAllBelow(records, 'employee', 'reporting_to', head)
  const [asked] = chosen('employee_id', query.list('employee_id'))
  return inPlace(call).filter(({ id }) => line.has(id) && (!asked || same(id, asked)))
}

/** An employee with the raters, their weighted ratings of the period and how far each has come. */
function withStages(call: Call, employee: Row, period: Asked = { ...periodOf(call), emp_id: employee.id }) {
  const { records } = call
  const rows = scorecard(call, period) as Record<string, unknown>[]
  // A KPI without a weight counts neither towards the ratings nor towards the status, so an
  // unrated one doesn't hold up a period.
  const counted = rows.filter(({ set_weightage_original }) => Number(set_weightage_original) > 0)
  const nameOf = (id: unknown) => {
    const person = records.get('employee', id)
    return person ? [person.name, person.last_name].filter(Boolean).join(' ') : null
  }
  // Each rating is a percentage of the KPI's weight. Ratings of 80 and 50 with weights of 60 and
  // 40 give 48 + 20 = 68. The role's own weight takes precedence, and an empty or zero one falls
  // back to the original. A missing rating adds 0.
  const total = (rating: string, weightage: string) =>
    counted.reduce(
      (sum, row) =>
        sum + (Number(row[rating] ?? 0) / 100) * Number(row[weightage] || row.set_weightage_original),
      0,
    )
  const { id, empno, name, last_name, appraiser1, appraiser2, reviewer } = employee
  // A role's status is 1 only when all counted KPIs have status 1 for it. The length is tested as
  // well because `every` is true for an empty list, which would make an employee without weighted
  // KPIs look finished.
  return {
    ...{ id, empno, name, last_name, appraiser1, appraiser2, reviewer },
    ...{ department_id: employee.department_id, designation_id: employee.designation_id },
    designation_name: records.get('designation', employee.designation_id)?.name ?? null,
    department_name: records.get('department', employee.department_id)?.name ?? null,
    appraiser1_name: nameOf(appraiser1),
    appraiser2_name: nameOf(appraiser2),
    reviewer_name: nameOf(reviewer),
    suggested_rating: total('suggested_Rating', 'self_weightage'),
    ...Object.fromEntries(
      Object.keys(RATERS).flatMap((key) => [
        [`${key}_rating`, total(`${key}_rating`, `${key}_weightage`)],
        [
          `${key}_status_AppDetails`,
          counted.length && counted.every((row) => Number(row[`${key}_status`]) === 1) ? 1 : 0,
        ],
      ]),
    ),
  } as Record<string, unknown>
}

/**
 * Takes the upper end of a range, so "61-80" gives 80; a single number such as "5" stands for
 * itself.
 */
const topOf = ({ rating }: Row) => Number(String(rating).split('-').at(-1))

/** Whether the signed-in employee has a role for somebody. */
const isRater = ({ records, user }: Call, employee: Row, key: keyof typeof RATERS) => {
  // The account is linked to employee records through its reference number. Without one there are
  // no own records, so no role can match.
  const { emp_ref_no } = user.record
  const own = emp_ref_no ? records.holding('employee', 'refno', emp_ref_no) : []
  return own.some(({ id }) => same(id, employee[RATERS[key]]))
}

/** Every rater writes only the ratings of the own role. */
function checkRater(call: Call) {
  const sent = (call.body.emp_appraisal_details ?? {}) as Record<string, unknown>
  const employee = call.records.get('employee', sent.emp_id)
  // The roles are read from the names of the fields sent: `app1_rating` and `app2_remarks`
  // together require both appraiser roles. A body without any such field is refused, as is one for
  // an unknown employee.
  const keys = (Object.keys(RATERS) as (keyof typeof RATERS)[]).filter((key) =>
    Object.keys(sent).some((name) => name.startsWith(`${key}_`)),
  )
  if (!employee || !keys.length || keys.some((key) => !isRater(call, employee, key)))
    throw new Refusal(403, 'This is the rating of somebody else')
}

/** The KPIs of an employee in a period, with what was reached and everybody's ratings. */
function scorecard({ records, query }: Call, asked: Asked) {
  const { emp_id, year, app_type, app_flag } = asked
  const entity_id = query.one('entity_id')
  const level = query.one('rating_sept_id')
  const period = { ...asked, active: true }
  // These months limit both the targets and the results, so the two are always compared over the
  // same stretch of time.
  const months = monthsOfPeriod(records, entity_id, app_type, app_flag)
  const stored = records.where('emp_appraisal_details', period)
  return records.where('employee_kpis', { employee_id: emp_id, checked: true, active: true }).map((row) => {
    const { kpi_id, department_id, subdepartment_id } = row
    const kpi = records.get('tbl_kpi_additions', kpi_id)
    // If a KPI has several active rows for the period, the last one counts.
    const own = stored.findLast((one) => same(one.kpi_id, kpi_id))
    const { targets, actual } = reached(records, { emp_id, kpi_id, year }, months)
    // The weight in force is the last one without an end date. If there is none, the weight is 0
    // and `withStages` leaves the KPI out.
    const weightage = records
      .where('set_weightages', { employee_id: emp_id, kpi_id, active: true })
      .findLast(({ effective_to }) => !effective_to)
    // Takes the highest level whose target was reached, or the lowest level if none was. With
    // targets of 50, 80 and 100, a result of 85 meets the second and 30 falls back to the first.
    // This relies on `targets` being sorted upwards. Without any result no rating is suggested.
    const met = targets.findLast(({ value }) => actual !== null && actual >= value) ?? targets[0]
    return {
      ...{ kpi_id, department_id, subdepartment_id, kpi_type_id: kpi?.kpi_type_id ?? null },
      ...{ uom_id: kpi?.uom_id ?? null, targettype_id: kpi?.target_type_id ?? null },
      kpi_name: kpi?.kpi_name ?? null,
      kpi_measures: kpi?.kpi_measures ?? null,
      kpi_name_with_code: [kpi?.kpi_code, kpi?.kpi_name].filter(Boolean).join(' - '),
      set_weightage_original: weightage?.weightage ?? 0,
      suggested_Rating: actual === null || !met ? null : topOf(met.level),
      actual_Achive_Value: actual,
      baseTargetForRating: targets.find(({ level: one }) => same(one.id, level))?.value ?? null,
      emp_App_Details_id: own?.id ?? null,
      ...Object.fromEntries(
        Object.keys(RATERS).flatMap((key) =>
          ['rating', 'remarks', 'status', 'weightage'].map((name) => [
            `${key}_${name}`,
            own?.[`${key}_${name}`] ?? null,
          ]),
        ),
      ),
    }
  })
}

/** The months of "Q2", "H1", "Y1", or the one that the period names. */
export function monthsOfPeriod(records: Records, entity: unknown, type: unknown, flag: unknown) {
  const months = monthsOfYear(records, entity)
  const parts = closingMonths(type, months, [])
  // "Q2" gives place 2, which is the second part. A flag without a number after its first letter
  // finds no part, and the period then has no months.
  const place = Number(String(flag).slice(1))
  const part = type === 'Monthly' ? parts.find(({ month }) => month.monthname === flag) : parts[place - 1]
  if (!part) return []
  // A part is known by its closing month and the number of months it covers. If it closes with the
  // sixth month and covers 3, the slice runs from 3 to 6, the fourth to the sixth month. `indexOf`
  // compares identity, so `part.month` must be the very object held in `months`.
  const last = months.indexOf(part.month) + 1
  return months.slice(last - part.covered, last)
}

/** What every level asked for in these months, from the lowest up, and what came of it. */
function reached(records: Records, pair: object, months: ReturnType<typeof monthsOfPeriod>) {
  // Of the active targets, the last one without an end date is in force. If there is none, the
  // list of targets stays empty.
  const header = records
    .where('set_target', { ...pair, active: true })
    .findLast(({ effective_to }) => !effective_to)
  const names = months.map(({ monthname }) => monthname)
  // Blank results are left out here so that a month with a real 0 still counts as reported.
  const results = records
    .where('monthly_actual', { ...pair, active: true })
    .filter(({ month, actual }) => names.includes(String(month)) && actual !== '' && actual !== null)
  const rows = header ? records.holding('monthly_target', 'set_target_id', header.id) : []
  const targets = rows
    .filter(({ active }) => active)
    .flatMap((row) => {
      const level = records.get('performance_rating', row.rating_id)
      // A level's target is the sum of its monthly columns: 10, 10 and 12 for a quarter ask for
      // 32. Rows whose level can't be found are dropped.
      const value = months.reduce((sum, month) => sum + Number(row[monthField(month)] ?? 0), 0)
      return level ? [{ level, value }] : []
    })
    .toSorted((one, other) => topOf(one.level) - topOf(other.level))
  const sum = results.reduce((all, { actual }) => all + Number(actual ?? 0), 0)
  // Null means that nothing was reported, which `scorecard` treats differently from a total of 0.
  return { targets, actual: results.length ? sum : null }
}
