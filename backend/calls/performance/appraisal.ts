/*
 * Answers the questions that the appraisal screens ask: scorecards, whom somebody rates, which
 * periods are open or completed, and how ratings developed. Calls for one person's ratings pass
 * `checkReader` before anything is calculated. Calls for groups begin with `inPlace`, which
 * narrows the employees by entity, department and sub-department, and then limit them by reporting
 * line or rater. The ratings come from `ratedKpis` and `ratedPeriods`; the handlers here combine
 * and reshape them and store nothing themselves.
 */
import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { chosen } from '../../engine/filters'
import { fullName, reportingLine, withAllBelow } from '../../engine/people'
import { Refusal } from '../../engine/refusal'
import { visibility } from '../../engine/scope'
import { same } from '../../engine/values'
import { monthsOfYear, ratedYear } from '../../mechanisms/performance/appraisal-year'
import { list } from '../../mechanisms/list'
import {
  type Asked,
  finalRater,
  ratedKpis,
  type Rater,
  raters,
  RATERS,
  ratingsOf,
  topOf,
} from '../../mechanisms/performance/rated-kpis'
import { ratedPeriods, withStages } from '../../mechanisms/performance/rated-periods'
import { earnedByRating, levelsOf } from '../../mechanisms/performance/rating-pay'
import { findTable } from '../../tables'
import { isRater, periodOf } from './ratings'

export const appraisalCalls: Calls = {
  'GET on_load_to_suggested_rating_tables': ({ query }) => {
    query.passOver('entity_id')
    return { data: [] }
  },
  'GET performance_max_rating': ({ records, query }) => {
    const levels = records.where('performance_rating', { active: true, entity_id: query.one('entity_id') })
    // Sorts by the upper end of each level and takes the last, so the order in which levels were
    // stored matters only for a tie. An entity without levels leads to an empty list.
    const highest = levels.toSorted((one, other) => topOf(one) - topOf(other)).at(-1)
    return { data: highest ? [{ maxrating: highest.rating }] : [] }
  },
  'GET tenant_masters': list('tenant_masters', {
    by: 'active type entity_id',
    answers: 'self_rating app1_rating app2_rating',
  }),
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
    data: visibleTo(call).map((person) => ({ id: person.id, name: fullName(person) })),
  }),
  // Lists the people whom an employee rates in the role asked for.
  'GET ratingAppraisalCheck': (call) => {
    // `personType` is a position in `raters`. If it is missing or out of range, the lookup gives
    // nothing and the role falls back to `self`.
    const rater = raters[Number(call.query.one('personType'))] ?? 'self'
    const employee = call.query.one('employee_id')
    checkReader(call, employee)
    // `RATERS` names the field of an employee that holds the person who gives this rating, so the
    // filter finds everyone for whom the employee asked about fills that role.
    const people = inPlace(call).filter((row) => same(row[RATERS[rater]], employee))
    const period = periodOf(call)
    // The period comes from the request, but its `emp_id` must be replaced by that of each person
    // listed. Otherwise every row would show the stages of the same employee.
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
  // A period is completed once its last rater has submitted it.
  'GET getCompletedAppraisalRating': (call) => {
    // `visibleTo` starts from the same `logged_emp_id`, so this check decides whose view of the
    // employees may be requested at all.
    checkReader(call, call.query.one('logged_emp_id'))
    // Who has the last word depends on the employee and the period, so `finalRater` is given a
    // test for each rater's status. Only the number 1 counts as submitted; a rating that was saved
    // with status 0 leaves the period out.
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
    // Null stands for no restriction and is what users with the right to this report get. Everyone
    // else only sees employees in their own reporting line.
    const line = call.user.may('SCN_APPRISALTRENDREPORT', 'landing') ? null : reportingLine(call)
    const levels = levelsOf(call.records, query.one('entity_id'))
    // Users who can see all ratings may still not be allowed to see all incentives.
    const isOpen = visibility(call, findTable('incentive_detail'))
    // Adds the incentive to one rated period. `found.id` is the employee's id, since these rows
    // carry the employee's fields. If nothing was earned under the policies that the user may see,
    // all three amounts are null.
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
    // The cheap filters on the employee come first, because `ratedPeriods` has to work out ratings
    // for everyone who is left. The amounts are added before paging, since the search and
    // `total_data` need complete rows.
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
        emp_full_name: fullName(found),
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
    // The request does not name the type of appraisal, so it is taken from the first stored
    // rating. Without stored ratings it is undefined, which does no harm because the answer is
    // then empty.
    const period = { emp_id, year, app_flag, app_type: stored[0]?.app_type }
    const kpis = ratedKpis(records, query.one('entity_id'), period)
    return {
      data: stored.map((row) => {
        const kpi = records.get('tbl_kpi_additions', row.kpi_id)
        // The stored ratings decide which rows there are; the calculated KPIs only contribute the
        // suggested rating, or null if the KPI is not among them. For each rater, two fields such
        // as `self_rating` and `self_remarks` are added, with null for what is absent.
        return {
          id: row.id,
          app_flag,
          year,
          employee_no: employee?.empno ?? null,
          emp_full_name: fullName(employee),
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

/** Returns the employees of the department and sub-department asked for. */
function inPlace({ records, query }: Call) {
  const department_id = chosen('department_id', query.list('department_id'))[0]
  // Callers spell this parameter in two ways. Both are accepted, and `sub_department_id` wins if
  // both are given.
  const subdepartment_id = ['sub_department_id', 'subdepartment_id'].flatMap((key) =>
    chosen('subdepartment_id', query.list(key)),
  )[0]
  // Department and sub-department become conditions only if one was chosen. Inactive employees and
  // those of other entities are excluded in any case.
  return records.where('employee', {
    active: true,
    entity_id: query.one('entity_id'),
    ...(department_id ? { department_id } : {}),
    ...(subdepartment_id ? { subdepartment_id } : {}),
  })
}

/** Returns one page of the rows that contain the search text, and all of those rows. */
function pageOf({ query }: Call, rows: Record<string, unknown>[]) {
  const [text = ''] = chosen('at_search', query.list('at_search'))
  // The row is searched as JSON text without regard to case, so numbers and nested values can be
  // found as well.
  const found = text
    ? rows.filter((row) => JSON.stringify(row).toLowerCase().includes(text.toLowerCase()))
    : rows
  const [page, size] = [Number(query.one('page') ?? 1), Number(query.one('size') ?? 10)]
  // Pages count from 1: page 2 with 10 rows takes positions 10 to 19. `total_data` holds the rows
  // themselves, not their number.
  return { data: found.slice((page - 1) * size, page * size), total_data: found }
}

/** Returns an employee with everyone below them and everyone they rate, filtered by department and person. */
function visibleTo(call: Call) {
  const { records, query } = call
  const viewer = query.one('logged_emp_id')
  // Starts from the viewer's own row and follows `reporting_to` downwards. An unknown viewer gives
  // an empty start and is left with those who name them as a rater.
  const line = withAllBelow(records, 'employee', 'reporting_to', records.where('employee', { id: viewer }))
  const [asked] = chosen('employee_id', query.list('employee_id'))
  // Being above somebody and rating them are separate: an appraiser need not be the manager, so
  // either is enough. A chosen employee narrows the result but cannot widen it.
  return inPlace(call).filter(
    (person) =>
      (line.has(person.id) || raters.some((key) => same(person[RATERS[key]], viewer))) &&
      (!asked || same(person.id, asked)),
  )
}

/** Returns the launched cycles of a period in which a rater can already rate. */
function openedCycles({ records, query, now }: Call, { year, app_type, app_flag }: Asked, rater?: Rater) {
  const entity_id = query.one('entity_id')
  const months = monthsOfYear(records, entity_id)
  const place = { entity_id, active: true }
  // Compares days as text in the form year-month-day. The day itself has not passed yet, so a
  // cycle that starts on 20 March opens on the 21st. A missing date turns into a word, which sorts
  // after digits and so never counts as passed.
  const hasPassed = (day: unknown) => String(day).slice(0, 10) < toDay(now)
  const reviews = records.where('appraisalperiod', { ...place, flag: app_flag, type: app_type, year })
  // Reviewers wait for their own start date: a single review of this period whose date is still to
  // come closes all its cycles to them. Reviews without a date hold nobody back, and other raters
  // are not affected.
  if (
    rater === 'reviewer' &&
    reviews.some((one) => one.reviewer_from_date && !hasPassed(one.reviewer_from_date))
  )
    return []
  return records
    .where('appraisal', { ...place, app_type, appr_period: app_flag, app_openflag: 1 })
    .filter((cycle) => same(ratedYear(cycle, months), year) && hasPassed(cycle.self_start_dt))
    .map(({ id }) => ({ id }))
}

/** Throws unless the user is the employee, rates them, is above them or is an administrator. */
function checkReader(call: Call, id: unknown) {
  const employee = call.records.get('employee', id)
  // Administrators pass even if the employee does not exist. For everyone else an unknown id ends
  // in the same refusal as a forbidden one.
  if (call.user.administrator || (employee && reportingLine(call).has(employee.id))) return
  if (!employee || !raters.some((key) => isRater(call, employee, key)))
    throw new Refusal(403, 'You do not have permission to see these ratings.')
}
