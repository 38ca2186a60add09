/*
 * Answers read requests about appraisals: the months of a year, a department's base rating, open
 * appraisal cycles, and how employees do on their KPIs. For the KPI calls, `yearAsked` first turns
 * the request into a year with its progress, `assignedIn` picks the KPIs held in it, and `measure`
 * compares targets with results by period and for the year to date. `scored` calls `measure` and
 * adds weightage and one wide row of periods. The trend call measures every row because it
 * searches by name, but scores just the page it returns.
 */
import type { Call, Calls } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { fullName } from '../../engine/people'
import { Refusal } from '../../engine/refusal'
import { visibility, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import {
  closingMonths,
  lastDay,
  type Month,
  monthField,
  monthsOfYear,
  ratedYear,
  yearOf,
} from '../../mechanisms/performance/appraisal-year'
import { kpisOn, weightagesOn } from '../../mechanisms/performance/held-then'
import {
  achievement,
  actualsByMonth,
  countedDays,
  isLessBetter,
  rounded,
  targetsByMonth,
  together,
} from '../../mechanisms/performance/results'
import { findTable } from '../../tables'

/** Targets and results of employees in the year so far. */
export const scorecardCalls: Calls = {
  'GET get_usp_appraisal_mstr_creation_mstr_finyr': ({ records, query }) => ({
    data: monthsOfYear(records, query.one('entity_id')).map((month) => ({ id: month.mnthid, ...month })),
  }),

  'GET get_dept_base_rating/:department_id/:entity_id': ({ records, path }) => {
    const rating = records.get('department', path.department_id)?.base_rating_id
    // A department without a base rating gives an empty list, not a row holding null.
    return { data: rating ? [{ rating }] : [] }
  },

  'GET launchedAppsforAppraisal': (call) => {
    const { records, query } = call
    const entity = query.one('entity_id')
    const months = monthsOfYear(records, entity)
    const employee = query.one('employee_id')
    const open = records.where('appraisal', { active: true, app_openflag: 1, entity_id: entity })
    return {
      data: open.map((cycle) => {
        const { app_type, appr_period, self_start_dt } = cycle
        // A cycle row is not read for its year directly: `ratedYear` works it out from the cycle
        // and the entity's months.
        const year = ratedYear(cycle, months)
        // The period that a cycle keeps in `appr_period` is kept in `app_flag` by the detail rows,
        // so the names change here.
        const period = { emp_id: employee, year, app_type, app_flag: appr_period, active: true }
        // The status is 1 when each of these rows has status 1. The length is tested first because
        // `every` is true for an empty list, which would report an employee without rows as
        // reviewed.
        const rows = records.where('emp_appraisal_details', period)
        return {
          year,
          apptype: app_type,
          appflag: appr_period,
          year_reviews: `${appr_period} ${year}`,
          selffromdt: self_start_dt,
          reviewer_status:
            rows.length && rows.every(({ reviewer_status }) => Number(reviewer_status) === 1) ? 1 : null,
        }
      }),
    }
  },

  'GET get_kpi_appraisaltrend': (call) => {
    const { query, records } = call
    const [text = ''] = chosen('at_search', query.list('at_search'))
    // A filter that was not sent lets every id pass. If several values are sent for a key, the
    // first that `chosen` returns decides.
    const asked = (key: string, id: unknown) => {
      const [wanted] = chosen(key, query.list(key))
      return !wanted || same(id, wanted)
    }
    const year = yearAsked(call, 'year_id')
    const rows = assignedIn(call, year)
      .filter(
        ({ employee_id, department_id, kpi_id }) =>
          asked('employee_id', employee_id) &&
          asked('department_id', department_id) &&
          asked('kpi_id', kpi_id),
      )
      .map((row) => {
        // The assigned row travels along under `row`, so that the page below can be scored from
        // it. It is taken out of both lists before they are returned.
        const { kpi, header, ...measured } = measure(call, row, year)
        return {
          kpi_name: kpi?.kpi_name ?? null,
          emp_name: fullName(records.get('employee', row.employee_id)),
          uom: records.get('uom', kpi?.uom_id)?.name ?? null,
          targetdata: measured.ytd_targets,
          actualdata: measured.ytd_actuals,
          ytd_variance: measured.ytd_variance,
          calculation_frequency: header?.frequency ?? null,
          custom_month: header?.custom_month ?? [],
          row,
        }
      })
      .filter(({ kpi_name, emp_name }) =>
        `${String(kpi_name)} ${emp_name}`.toLowerCase().includes(text.toLowerCase()),
      )
    // Pages count from 1: page 2 with size 10 takes the rows at index 10 to 19. Slicing comes
    // after the name search, so pages count matches and not all assigned KPIs.
    const [page, size] = [Number(query.one('page') ?? 1), Number(query.one('size') ?? 10)]
    return {
      data: rows
        .slice((page - 1) * size, page * size)
        .map(({ row, ...shown }) => ({
          ...shown,
          expandRowDetailed: scored(call, row, year).expandRowDetailed,
        })),
      // The workbook of all rows has no columns for single periods.
      total_data: rows.map((row) => Object.assign({}, row, { row: undefined })),
    }
  },

  'GET get_YTD_targets_actuals': (call) => {
    const { query } = call
    query.passOver('rating_superior')
    const people = toIds(query.list('props_employeeId'))
    const year = yearAsked(call)
    const assigned = assignedIn(call, year).filter(({ employee_id }) => people.includes(Number(employee_id)))
    // Assigned KPIs name the employee `employee_id`, while the rows of `monthly_actual` use
    // `emp_id`. The check therefore gets a copy with that field added. People without assigned
    // KPIs lead to empty data, not to a refusal.
    const isSeen = visibility(call, findTable('monthly_actual'))
    if (assigned.length && !assigned.some((row) => isSeen({ ...row, emp_id: row.employee_id })))
      throw new Refusal(403, 'You do not have permission to see these results.')
    return {
      data: assigned.map((row) => scored(call, row, year)),
      performance_AppraisalRatingGraph: ratings(call, people),
    }
  },
}

/**
 * The year a request is about and how far it has progressed. If the current month is the third of
 * the year, `over` is 2 and `begun` is 3. For an earlier year both are 12, for a later one both
 * are 0.
 */
export interface YearAsked {
  label: string
  months: Month[]
  /** The number of months that are over. */
  over: number
  /** The number of months that have begun. */
  begun: number
  /**
   * The id of the rating level whose targets are compared: the one the request names, or else the
   * entity's base level.
   */
  level: unknown
}

function yearAsked({ query, records, now }: Call, key = 'active_year'): YearAsked {
  const months = monthsOfYear(records, query.one('entity_id'))
  const label = query.one(key) ?? ''
  // Labels such as "2024-25" and "2025-26" start with a four-digit year, so comparing them as text
  // puts them in order of time.
  const current = yearOf(now, months)
  // The position in the entity's year, counted from 1, which need not equal the calendar month.
  // `getMonth` counts from 0, hence the first addition; the second turns an index into a position.
  const place = months.findIndex(({ monthno }) => monthno === now.getMonth() + 1) + 1
  const levels = { changeflag: 'Y', active: true, entity_id: query.one('entity_id') }
  const base = records.where('performance_rating', levels)[0]?.id
  const whole = label < current ? 12 : 0
  return {
    label,
    months,
    over: label === current ? place - 1 : whole,
    begun: label === current ? place : whole,
    level: query.one('rating_set_id') ?? base,
  }
}

/**
 * KPIs and weightages are both looked up on this day, so a score combines the two as they stood at
 * the same moment.
 */
const lastOf = ({ label, months }: YearAsked) => lastDay(label, months.at(-1), months)

/** Returns the KPIs that employees had at the end of a year, or have now. */
function assignedIn(call: Call, year: YearAsked): Row[] {
  const people = new Map<unknown, Row[]>()
  for (const row of visibleRows(call, findTable('employee_kpis'))) {
    // Inactive rows and rows of other entities are dropped before grouping, so `kpisOn` never
    // chooses between them and valid ones.
    if (!row.active || !same(row.entity_id, call.query.one('entity_id'))) continue
    people.set(row.employee_id, [...(people.get(row.employee_id) ?? []), row])
  }
  // `kpisOn` gets the rows of one employee at a time. The map keeps insertion order, so the KPIs
  // of an employee stay together in the result.
  return [...people.values()].flatMap((own) => kpisOn(own, lastOf(year)))
}

/** Returns the targets and results of an assigned KPI, by period and for the year to date. */
function measure(call: Call, assigned: Row, year: YearAsked) {
  const { records } = call
  const { employee_id, kpi_id } = assigned
  const kpi = records.get('tbl_kpi_additions', kpi_id)
  const pair = { emp_id: employee_id, kpi_id, year: year.label }
  // A target with an `effective_to` has ended. The last one without it is used for the frequency,
  // the custom months and the results.
  const header = records.where('set_target', pair).findLast(({ effective_to }) => !effective_to)
  // If the user may not see the target, `targetsByMonth` gets no header. The frequency and the
  // results are still read with the header, so the periods keep their shape.
  const isOpen = header && visibility(call, findTable('expected_target'))({ ...header, emp_id: employee_id })
  const counts = countedDays(records, kpi, pair, header)
  const targets = targetsByMonth(records, isOpen ? header : undefined, year.level, counts)
  const actuals = actualsByMonth(call, pair, header)

  // A period is named after the month that closes it, and `covered` says how many months it spans.
  // `?? null` keeps a stored 0 apart from a missing value, which the steps below treat
  // differently.
  const periods = closingMonths(header?.frequency, year.months, header?.custom_month).map((period) => {
    const field = monthField(period.month)
    const target = targets.get(field) ?? null
    const actual = actuals.get(field) ?? null
    return { month: period.month, covered: period.covered, field, target, actual }
  })
  // Without a result, the current month and months before the KPI was assigned do not count.
  const begun = periods.filter(({ month, covered, actual }) => {
    // Take a quarter whose closing month has index 5 and which covers 3 months. With a result it
    // counts once its first month, index 3, has begun, so from `begun` 4. Without one it waits
    // until the closing month is over, so until `over` is 6.
    const place = year.months.indexOf(month)
    if (actual !== null) return place - covered + 1 < year.begun
    return (
      place < year.over && lastDay(year.label, month, year.months) >= String(assigned.effective_from ?? '')
    )
  })
  // If less is better, a missing result must not count as 0.
  const measured = begun.filter(({ actual }) => actual !== null)
  // With targets of 10 and 10 and a single result of 4, just the first period is compared, so the
  // target of the other does not flatter the result. If no period has a result, all begun ones
  // stay, so that the target still shows.
  const compared = isLessBetter(kpi) && measured.length ? measured : begun
  // Missing values are left out on each side separately. A value weighs as many months as its
  // period covers, so a quarter weighs three times a month. A side without values gives null and
  // never reaches `together`.
  const total = (side: 'target' | 'actual') => {
    const values = compared.flatMap((period) => {
      const value = period[side]
      return value === null ? [] : [{ value, weight: period.covered }]
    })
    return values.length ? together(kpi?.calc_method, values) : null
  }
  const [target, actual] = [total('target'), total('actual')]
  // The achievement is worked out before the zeros are filled in below, so `achievement` can tell
  // a missing total from a real 0.
  const ytd_variance = achievement(kpi, target, actual)
  const [ytd_targets, ytd_actuals] = [target ?? 0, actual ?? 0]
  return { kpi, header, periods, ytd_targets, ytd_actuals, ytd_variance }
}

function scored(call: Call, assigned: Row, year: YearAsked) {
  const { records } = call
  const { employee_id, kpi_id } = assigned
  const { kpi, header, periods, ytd_targets, ytd_actuals, ytd_variance } = measure(call, assigned, year)
  // The last matching weightage at the end of the year applies; a KPI without one is shown with 0.
  const weightage = weightagesOn(records, employee_id, lastOf(year)).findLast((row) =>
    same(row.kpi_id, kpi_id),
  )

  // The detail is a single object with three fields per period, all starting with the name of the
  // closing month. Each period's variance comes from its own target and result, so these need not
  // add up to the year's variance.
  return {
    kpi_id,
    kpi_code: kpi?.kpi_code ?? null,
    assigned_kpi: kpi?.kpi_name ?? null,
    kpi_uom_name: records.get('uom', kpi?.uom_id)?.name ?? null,
    type_name: records.get('kpi_type', kpi?.kpi_type_id)?.name ?? null,
    ytd_targets,
    ytd_actuals,
    ytd_variance,
    kpi_weigthage: weightage?.weightage ?? 0,
    formula: kpi?.formula ?? null,
    age_variance_formula: kpi?.age_variance_formula ?? null,
    calculation_frequency: header?.frequency ?? null,
    custom_month: header?.custom_month ?? [],
    expandRowDetailed: [
      {
        emp_full_name: fullName(records.get('employee', employee_id)),
        assigned_kpi: kpi?.kpi_name ?? null,
        origin_emp_id: employee_id,
        origin_kpi_id: kpi_id,
        ...Object.fromEntries(
          periods.flatMap(({ field, target, actual }) => [
            [`${field}_target`, target],
            [`${field}_actual`, actual],
            [`${field}_ytd_variance`, achievement(kpi, target, actual)],
          ]),
        ),
      },
    ],
  }
}

/** Returns the average ratings of these people, by year and type of period: "2025-26 Quarterly". */
function ratings(call: Call, people: number[]) {
  const rated = people
    .flatMap((id) => call.records.holding('emp_appraisal_details', 'emp_id', id))
    .filter((row) => row.active)
    .filter(visibility(call, findTable('emp_appraisal_details')))
  const nameOf = ({ year, app_type }: Row) => `${year} ${app_type}`
  const periods = [...new Set(rated.map(nameOf))]
  // A missing rating counts as 0 and still adds to the divisor: ratings of 4 and none average 2.
  // The divisor is never 0, because each period name is taken from at least one row.
  const mean = (rows: Row[], field: string) =>
    rounded(rows.reduce((sum, row) => sum + Number(row[field] ?? 0), 0) / rows.length)
  return periods.map((yrApptyoe) => {
    const rows = rated.filter((row) => nameOf(row) === yrApptyoe)
    const fields = ['self_rating', 'app1_rating', 'app2_rating', 'reviewer_rating']
    return { yrApptyoe, ...Object.fromEntries(fields.map((field) => [field, mean(rows, field)])) }
  })
}
