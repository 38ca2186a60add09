/*
 * Works out what employees have earned in each period and on which day it is paid, from appraisal
 * ratings in `ratingRows` and from single goals in `goalRows`. Both begin with `asked`, which
 * gathers the policies per employee and KPI, and both choose among saved pay-out dates with
 * `payDatesOf` and `pays`. The order of those dates matters: the ones that ended first are tried
 * first, and the first that pays a period keeps it. Reports are calculated anew for each request;
 * the functions here store nothing themselves.
 */
import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { chosen } from '../../engine/filters'
import { fullName } from '../../engine/people'
import type { Records } from '../../engine/records'
import { visibleRows } from '../../engine/scope'
import type { Row, Table } from '../../engine/table'
import { same } from '../../engine/values'
import {
  closingMonths,
  firstDay,
  lastDay,
  type Month,
  monthField,
  monthsOfYear,
} from '../../mechanisms/performance/appraisal-year'
import { inForce } from '../../mechanisms/performance/in-force'
import { ratedPeriods } from '../../mechanisms/performance/rated-periods'
import { adjusted, closingMonth, earnedByRating, levelsOf } from '../../mechanisms/performance/rating-pay'
import {
  achievement,
  actualsByMonth,
  type ByMonth,
  isDifference,
  isFlawless,
  isLessBetter,
  resultDays,
  rounded,
  targetsByMonth,
  together,
} from '../../mechanisms/performance/results'
import { findTable } from '../../tables'

/** Reports on the incentives that employees have earned in each period. */
export const incentiveReportCalls: Calls = {
  'GET get_usp_incentive_report': (call) => pageOf(call, ratingRows(call, 'AppraisalBased')),
  'GET get_usp_incentive_reportWithOutPayOut': (call) => ({
    data: ratingRows(call, 'AppraisalBasedWithOUTPayOut').map(
      ({ branch_name: _, appraisalperiod: __, to_paid_on: ___, ...row }) => row,
    ),
  }),
  'GET get_non_appraisals_incentive_report': (call) => pageOf(call, goalRows(call, 'NonAppraisalBased')),
  'GET get_non_appraisals_incentive_report_INPayOUT': (call) => ({
    data: goalRows(call, 'NonAppraisalBasedINPayOUT').filter(({ to_paid_on }) => to_paid_on),
  }),
}

type ReportRow = Record<string, unknown>

/** Returns one page of the rows that contain the search text, and all of those rows. */
function pageOf({ query }: Call, rows: ReportRow[]) {
  const [text = ''] = chosen('inc_table_search', query.list('inc_table_search'))
  const wanted = text.trim().toLowerCase()
  // Only the values of a row are searched, not the names of its fields. The text was trimmed
  // first, so a search for mere spaces keeps all rows.
  const found = wanted
    ? rows.filter((row) => Object.values(row).some((value) => String(value).toLowerCase().includes(wanted)))
    : rows
  // Without a page number the answer holds all rows and no `total_data`.
  if (query.one('page') === undefined) return { data: found }
  const [page, size] = [Number(query.one('page')), Number(query.one('size') ?? 10)]
  return { data: found.slice((page - 1) * size, page * size), total_data: found }
}

/**
 * Returns the current and former policies of the employees asked for, grouped by employee and KPI. If the
 * request names no one, this includes everyone whose policies the user may see.
 */
function asked(call: Call, table: Table, employee: 'employee_id' | 'emp_id') {
  const { query, records } = call
  // An empty set means that nobody was named, and the test below then lets everyone through.
  const people = new Set(chosen('employee_id', query.list('employee_id')).map(Number))
  const kpis = chosen('kpi_id', query.list('kpi_id')).map(Number)
  const entity = query.one('entity_id')
  // The person named here does not influence the result; `visibleRows` limits the policies
  // according to the call instead.
  query.passOver('logged_emp_id')
  // Policies keep the order in which `visibleRows` returns them. `goalRows` depends on this,
  // because `inForce` takes the last one that fits the day.
  const found = new Map<string, { person: Row; policies: Row[] }>()
  for (const row of visibleRows(call, table)) {
    const person = records.get('employee', row[employee])
    if (!person || !same(row.entity_id, entity) || (people.size && !people.has(person.id))) continue
    if (kpis.length && !kpis.includes(Number(row.kpi_id))) continue
    // These filters look at the employee, not at the policy. All four must hold, and one without a
    // choice holds for everybody.
    const isThere = ['branch_id', 'department_id', 'designation_id', 'subdepartment_id'].every((field) => {
      const [wanted] = chosen(field, query.list(field))
      return !wanted || same(person[field], wanted)
    })
    if (!isThere) continue
    const key = `${person.id} ${String(row.kpi_id)}`
    const known = found.get(key)
    if (known) known.policies.push(row)
    else found.set(key, { person, policies: [row] })
  }
  return [...found.values()]
}

const placeOf = (records: Records, person: Row) => ({
  emp_full_name: fullName(person),
  branch_name: records.get('branch', person.branch_id)?.name ?? null,
  designation_name: records.get('designation', person.designation_id)?.name ?? null,
  department_id: person.department_id ?? null,
  designation_id: person.designation_id ?? null,
  subdepartment_id: person.subdepartment_id ?? null,
})

/** Returns the day on which a period is paid: the first such date after its last month has begun. */
function payDay(pay: Row | undefined, year: string, months: readonly Month[]): string | null {
  // The date is stored as day and month without a year, such as `15-7`. If it is missing, the day
  // becomes 0 and the month undefined, and the answer is null.
  const [day, month] = String(pay?.date ?? '')
    .split('-')
    .map(Number)
  const place = months.findIndex((one) => same(monthField(one), pay?.month))
  if (!day || !month || place < 0) return null
  const begins = firstDay(year, place, months)
  // The year has to be found from the month in which the period closes. If that begins on 1 June
  // 2020, `15-7` is 15 July 2020, while `10-1` lies before June in the calendar and so means 10
  // January 2021.
  const next = new Date(begins.getFullYear() + (month - 1 < begins.getMonth() ? 1 : 0), month - 1, day)
  return toDay(next)
}

/** Pay-out dates that were saved together. */
interface PayDates {
  /**
   * Never empty. The first one stands for all when it comes to how long they were in force.
   */
  payments: readonly Row[]
  /** The last day on which they were in force. */
  until: string
  /** Whether no others have replaced them. */
  isLast: boolean
}

/**
 * Later than any real day when compared as text, so dates that are still active sort last.
 */
const STILL = '9999-12-31'

/** Returns all dates that were set for an employee or a goal, except those replaced on their first day. */
function payDatesOf(rows: readonly Row[]): PayDates[] {
  const saved = new Map<unknown, Row[]>()
  // Rows that were saved together share their `unique_string`, which makes it the key of the
  // group.
  for (const row of rows) saved.set(row.unique_string, [...(saved.get(row.unique_string) ?? []), row])
  // Inactive dates without a last day get an empty text. That is not greater than any start, so
  // the filter below drops them.
  const untilOf = ({ active, effective_to }: Row) => (active ? STILL : String(effective_to ?? ''))
  // Dates from 1 April that were replaced on 1 April have the same start and end and are dropped
  // too. `isLast` is set only after filtering and sorting, so it always marks a set that remains.
  return [...saved.values()]
    .map((payments) => ({ payments, until: untilOf(payments[0]!) }))
    .filter(({ payments, until }) => until > String(payments[0]!.effective_from ?? ''))
    .toSorted((one, other) => one.until.localeCompare(other.until))
    .map((dates, index, all) => ({ ...dates, isLast: index === all.length - 1 }))
}

/**
 * Whether a period that ends on `end` is paid by these dates. Later ones do not change what was already paid.
 * If there are none, the last dates also pay what was over while they were in force.
 */
const pays = ({ until, isLast }: PayDates, payDay: string | null, end: string) =>
  (payDay !== null && payDay <= until) || (isLast && end <= until)

/** Returns the pay period that a month belongs to. */
function periodWith(payments: readonly Row[], month: Month | undefined, months: readonly Month[]) {
  const place = (name: unknown) => months.findIndex((one) => same(monthField(one), name))
  const asked = months.findIndex((one) => one.monthno === month?.monthno)
  // Takes the first pay month that is not before the month asked for. With pay months at positions
  // 2, 5, 8 and 11, a month at position 4 belongs to the one at 5. If no pay month follows, the
  // result is undefined and the period has no pay day.
  return payments
    .toSorted((one, other) => place(one.month) - place(other.month))
    .find((pay) => place(pay.month) >= asked)
}

function ratingRows(call: Call, type_of_reports: string): ReportRow[] {
  const { records, query } = call
  const entity = query.one('entity_id')
  const [asked_year] = chosen('selected_curr_finyear', query.list('selected_curr_finyear'))
  const months = monthsOfYear(records, entity)
  const levels = levelsOf(records, entity)
  return asked(call, findTable('incentive_detail'), 'employee_id').flatMap(({ person, policies }) => {
    // Pay-out dates for ratings are set per employee, so one set serves all of that person's
    // periods.
    const payDates = payDatesOf(records.where('frequency_detail', { employee_id: person.id }))
    return ratedPeriods(call, person)
      .filter((rated) => !asked_year || rated.year_AppDetails === asked_year)
      .flatMap((rated) => {
        // All policies of the group are handed over, and the period itself decides what applies.
        // No result means that the period does not appear in the report.
        const earned = earnedByRating(records, person, { policies, levels }, rated, type_of_reports)
        if (!earned) return []
        const { year_AppDetails, app_flag_AppDetails: appflag } = rated
        const year = String(year_AppDetails)
        const closing = closingMonth(records, entity, appflag)
        const end = lastDay(year, closing, months)
        const payOf = ({ payments }: PayDates) => periodWith(payments, closing, months)
        // Each set of dates has its own pay day for the period. If a period ending on 30 June is
        // paid on 15 July under dates in force until 31 August, these still apply, even though
        // newer ones exist today. If no set applies, the row shows the appraisal flag as its
        // period and null as the day.
        const applied = payDates.find((dates) => pays(dates, payDay(payOf(dates), year, months), end))
        const pay = applied && payOf(applied)
        const row = {
          employee_id: person.id,
          ...placeOf(records, person),
          deptname: records.get('department', person.department_id)?.name ?? null,
          year,
          appflag,
          appraisalperiod: pay?.sub_type ?? appflag,
          suggested_weighted_avg_rating: rounded(Number(rated.suggested_rating)),
          app_self_rating: rounded(Number(rated.self_rating)),
          ...earned,
          to_paid_on: payDay(pay, year, months),
        }
        return [row]
      })
  })
}

function goalRows(call: Call, type_of_reports: string): ReportRow[] {
  const { records, query } = call
  const entity = query.one('entity_id')
  const months = monthsOfYear(records, entity)
  const [asked_year] = chosen('selected_curr_finyear', query.list('selected_curr_finyear'))
  return asked(call, findTable('non_appraisal_incentive'), 'emp_id').flatMap(({ person, policies }) => {
    // Every group has at least one policy, and all its policies share the KPI, so the first can
    // speak for the rest.
    const pair = { emp_id: person.id, kpi_id: policies[0]!.kpi_id }
    const kpi = records.get('tbl_kpi_additions', pair.kpi_id)
    // Targets that have an end are left out, even if they are still marked active.
    const headers = records
      .where('set_target', { ...pair, active: true })
      .filter(({ year, effective_to }) => !effective_to && (!asked_year || year === asked_year))
    const payDates = payDatesOf(records.where('non__appraisal__pay__out', pair))

    return headers.flatMap((header) => {
      const app_year = String(header.year)
      const actuals = actualsByMonth(call, { ...pair, year: app_year }, header)
      const days = resultDays(records, { ...pair, year: app_year })
      // If less is better, a missing result must not count as 0. Otherwise it lowers the achievement.
      const counts = (day: Row) => !isLessBetter(kpi) || days.has(String(day.freq_date))
      // The same rule for whole months, applied to target and result alike. With a limit of 10 for
      // each of three months, summed, and a single result of 8, the comparison is 8 with 10, not 8
      // with 30.
      const isCompared = (month: Month) => !isLessBetter(kpi) || actuals.get(monthField(month)) !== undefined
      return paidPeriods(payDates, header, months).flatMap(({ sub_type, covered, pay }) => {
        // The last covered month decides: a policy that changed during a period applies to all of
        // it in its newer form. Without a policy on that day there is no row.
        const policy = inForce(policies, lastDay(app_year, covered.at(-1), months))
        if (!policy) return []
        const slabs = records.holding('non__appraisal__slabs', 'non_app_inc_id', policy.id)
        // The targets depend on the level that the policy names, so they can only be collected
        // once the policy of this period is known.
        const targets = targetsByMonth(records, header, policy.rating_id, counts)
        // Combines the covered months by the KPI's own method, with equal weight for each. No
        // value at all gives null, which must stay distinct from a real 0.
        const sum = (values: ByMonth) => {
          const found = covered.filter(isCompared).flatMap((month) => values.get(monthField(month)) ?? [])
          return found.length
            ? together(
                kpi?.calc_method,
                found.map((value) => ({ value, weight: 1 })),
              )
            : null
        }
        const [target, actual] = [sum(targets), sum(actuals)]
        // Nothing is earned before there is a result.
        if (actual === null) return []
        // A flawless result has no meaningful percentage; infinity makes it pass any threshold.
        const reached = isFlawless(kpi, target, actual) ? Infinity : achievement(kpi, target, actual)
        const key = { ...pair, year: app_year, sub_type, type_of_reports }
        // The amount is kept apart from the other terms because `adjusted` needs it, together with
        // the key of this period, to produce the final fields.
        const { amount, ...terms } = earned(policy, slabs, reached, target, isDifference(kpi))
        return [
          {
            ...pair,
            ...placeOf(records, person),
            department_name: records.get('department', person.department_id)?.name ?? null,
            kpi_name_with_code: [kpi?.kpi_code, kpi?.kpi_name].filter(Boolean).join(' - '),
            app_year,
            sub_type,
            appflag: sub_type,
            type: policy.type,
            ...terms,
            target_performance: target,
            actual_performance: actual,
            incentive_amount: policy.incentive_amount ?? null,
            incentive_percentage: policy.incentive_percentage ?? null,
            ...adjusted(records, key, amount),
            to_paid_on: payDay(pay, app_year, months),
          },
        ]
      })
    })
  })
}

/** Returns the periods in which a goal is paid. Each month belongs to one of them only. */
function paidPeriods(payDates: readonly PayDates[], header: Row, months: readonly Month[]) {
  const year = String(header.year)
  // Shared by all sets of dates. It works by identity, so the periods must be cut from this same
  // array of months.
  const counted = new Set<Month>()
  // Comes last and accepts whatever is left, because its end lies after every period. Goals
  // without pay-out dates are therefore still reported, by the periods of their target and without
  // a pay day.
  const undated: PayDates = { payments: [], until: STILL, isLast: true }
  return [...payDates, undated].flatMap((dates) =>
    periodsOf(dates.payments, header, months).flatMap((period) => {
      const end = lastDay(year, period.covered.at(-1), months)
      const covered = period.covered.filter((month) => !counted.has(month))
      // If older dates have paid April to June and the newer ones pay April to September at once,
      // the second period keeps only July to September. A period that these dates do not pay is
      // not counted, so later dates can still claim its months.
      if (!covered.length || !pays(dates, payDay(period.pay, year, months), end)) return []
      for (const month of covered) counted.add(month)
      return [{ ...period, covered }]
    }),
  )
}

/** Returns an employee's pay periods, or else the periods of the target, which have no pay day. */
function periodsOf(payments: readonly Row[], header: Row, months: readonly Month[]) {
  if (payments.length) {
    // The number of payments gives the length of a period: four a year cover three months each,
    // two cover six.
    const covered = 12 / payments.length
    return payments.map((pay) => {
      // One past the position of the pay month, as `slice` needs it. With the pay month at
      // position 5 and three months to a period, positions 3 to 5 are covered.
      const last = months.findIndex((month) => same(monthField(month), pay.month)) + 1
      return { sub_type: pay.sub_type, covered: months.slice(last - covered, last), pay }
    })
  }
  // Gives names such as Q1 or H2. Other frequencies have no letter, and their periods are named
  // after the closing month.
  const letter = { Quarterly: 'Q', HalfYearly: 'H', Yearly: 'Y' }[String(header.frequency)]
  return closingMonths(header.frequency, months, header.custom_month).map(({ month, covered }, index) => {
    const last = months.indexOf(month) + 1
    return {
      sub_type: letter ? `${letter}${index + 1}` : month.monthname,
      covered: months.slice(last - covered, last),
      pay: undefined,
    }
  })
}

/**
 * Returns what a policy pays for a result, and its terms. `reached` is infinite for a flawless result. If it
 * is a difference from the target, 0 stands for 100 %.
 */
function earned(
  policy: Row,
  slabs: readonly Row[],
  reached: number,
  target: number | null,
  isFromTarget: boolean,
) {
  const { type, threshhold_performance, incentive_amount, incentive_percentage } = policy
  // Policies without slabs pay all or nothing at one threshold; the others pay by the slab that
  // the result falls into.
  if (!String(type).startsWith('slabs')) {
    const threshold = Number(threshhold_performance ?? 0)
    // With a target of 200 and a threshold of 80, the result needed is 160. For a difference, 100
    // is added first: 10 below the target counts as 90 and passes the threshold of 80. The
    // percentage is only displayed for `fixed_percentage`; the amount comes from
    // `incentive_amount` in either case.
    return {
      threshhold_performance: threshold,
      threshhold_performance_slabs: null,
      inc_percent_amt_all: type === 'fixed_percentage' ? incentive_percentage : incentive_amount,
      threshold_achieveof_percent: rounded((Number(target ?? 0) * threshold) / 100),
      amount: reached + (isFromTarget ? 100 : 0) >= threshold ? Number(incentive_amount ?? 0) : 0,
    }
  }
  // Both edges belong to a slab, so a result on a shared edge goes to the slab stored first.
  // Without an upper edge a slab is open, and only such a slab can take an infinite result.
  const slab = slabs.find(
    ({ from_slabs, to_slabs }) =>
      reached >= Number(from_slabs) &&
      (to_slabs === null || to_slabs === undefined || reached <= Number(to_slabs)),
  )
  // Tests for null and undefined instead of truthiness so that an edge of 0 is kept: the slab from
  // 0 to 50 reads `0 - 50`, and an open one shows just its lower edge.
  const shown = slab && [slab.from_slabs, slab.to_slabs].filter((edge) => edge !== null && edge !== undefined)
  // A result outside all slabs earns 0 and shows null for the slab. Infinity cannot be written in
  // JSON, so a flawless result is reported as 100.
  return {
    threshhold_performance: null,
    threshhold_performance_slabs: shown ? shown.join(' - ') : null,
    inc_percent_amt_all:
      (type === 'slabs_percentage' ? slab?.incentive_percentage : slab?.incentive_amount) ?? null,
    threshold_achieveof_percent: Number.isFinite(reached) ? reached : 100,
    amount: Number(slab?.incentive_amount ?? 0),
  }
}
