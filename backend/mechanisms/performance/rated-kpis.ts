import type { Records } from '../../engine/records'
import type { Row, Rows } from '../../engine/table'
import { same } from '../../engine/values'
import { closingMonths, lastDay, type Month, monthField, monthsOfYear } from './appraisal-year'
import { kpisOn, weightagesOn } from './held-then'
import { type ByMonth, countedDays, resultsByMonth, targetsByMonth, together } from './results'

/** Who rates an employee, in this order, each with the employee's field that holds the rater. */
export const RATERS = { self: 'id', app1: 'appraiser1', app2: 'appraiser2', reviewer: 'reviewer' } as const
export type Rater = keyof typeof RATERS
export const raters = Object.keys(RATERS) as Rater[]

/** The fields that hold each rater's judgement of a KPI. */
export const JUDGEMENTS = raters.flatMap((key) =>
  ['rating', 'remarks', 'status', 'weightage'].map((name) => `${key}_${name}`),
)

/** An employee and an appraisal period. */
export type Asked = Record<'emp_id' | 'year' | 'app_type' | 'app_flag', unknown>

/** Returns the raters that count. A person with several roles rates only once; tenants can omit raters. */
export function ratersOf(records: Rows, employee: Row): Rater[] {
  const { appraiser1, appraiser2, reviewer } = employee
  const asked = { type: 'RatingSetting', active: true, entity_id: employee.entity_id }
  const settings = records.where('tenant_masters', asked)[0]
  const counts: Record<Rater, unknown> = {
    self: true,
    app1: appraiser1 && !same(appraiser1, reviewer),
    app2: appraiser2 && !same(appraiser2, appraiser1) && !same(appraiser2, reviewer),
    reviewer,
  }
  return raters.filter((rater) => counts[rater] && settings?.[`${rater}_rating`] !== false)
}

/** Returns the KPIs of an employee in a period, with the results, all ratings and the targets of a level. */
export function ratedKpis(records: Records, entity: unknown, asked: Asked, level?: unknown) {
  const { emp_id, year } = asked
  const ofEmployee = (table: string, field: string) =>
    records.holding(table, field, emp_id).filter(({ active }) => active)
  const isOfPeriod = (row: Row) =>
    same(row.year, year) && same(row.app_type, asked.app_type) && same(row.app_flag, asked.app_flag)
  const stored = ofEmployee('emp_appraisal_details', 'emp_id').filter(isOfPeriod)
  const months = monthsOfPeriod(records, entity, asked.app_type, asked.app_flag)
  const day = lastDay(String(year), months.at(-1), monthsOfYear(records, entity))
  const weightages = weightagesOn(records, emp_id, day)
  const isOver = isRatedWhole(records, emp_id, stored)
  const assigned = isOver
    ? stored.map((row) => ({ ...row, department_id: row.dept_id, subdepartment_id: row.sub_debpt_id }))
    : kpisOn(ofEmployee('employee_kpis', 'employee_id'), day)
  return assigned.map((row: Row) => {
    const { kpi_id, department_id, subdepartment_id } = row
    const kpi = records.get('tbl_kpi_additions', kpi_id)
    const own = stored.findLast((one) => same(one.kpi_id, kpi_id))
    const { targets, actual } = reached(records, entity, { emp_id, kpi_id, year }, months)
    const met =
      targets.findLast(({ value }) => actual !== null && isMet(value, actual, targets)) ?? targets[0]
    const rated: Record<string, unknown> = {
      kpi_id,
      department_id,
      subdepartment_id: subdepartment_id ?? null,
      kpi_type_id: kpi?.kpi_type_id ?? null,
      uom_id: kpi?.uom_id ?? null,
      targettype_id: kpi?.target_type_id ?? null,
      kpi_name: kpi?.kpi_name ?? null,
      kpi_measures: kpi?.measures ?? null,
      kpi_name_with_code: [kpi?.kpi_code, kpi?.kpi_name].filter(Boolean).join(' - '),
      set_weightage_original:
        (isOver ? own?.set_weightage : weightages.findLast((one) => same(one.kpi_id, kpi_id))?.weightage) ??
        0,
      suggested_Rating: actual === null || !met ? null : topOf(met.level),
      actual_Achive_Value: actual,
      baseTargetForRating: targets.find(({ level: one }) => same(one.id, level))?.value ?? null,
      emp_App_Details_id: own?.id ?? null,
    }
    for (const field of JUDGEMENTS) rated[field] = own?.[field] ?? null
    return rated
  })
}

/**
 * Returns the rater whose rating is final, or undefined if it is not submitted yet. Normally, that is the
 * last rater. A rating that was final stays so, even if the employee has been given a different rater since.
 */
export function finalRater(
  records: Rows,
  employee: Row,
  stored: readonly Row[],
  hasSubmitted: (rater: Rater) => boolean,
) {
  const last = raters.indexOf(ratersOf(records, employee).at(-1)!)
  const settled = stored.map((row) => raters.indexOf(row.settled_by as Rater))
  const isSettled = settled.length > 0 && !settled.includes(-1)
  return raters.slice(isSettled ? Math.min(last, Math.max(...settled)) : last).findLast(hasSubmitted)
}

/** Marks a rating as final if its last rater has submitted it. */
export function settle(records: Records, { id, emp_id }: Row) {
  const last = ratersOf(records, records.need('employee', emp_id)).at(-1)!
  const row = records.need('emp_appraisal_details', id)
  if (Number(row[`${last}_status`]) === 1) records.update('emp_appraisal_details', id, { settled_by: last })
}

/** Returns the ratings of a rated period. */
export const ratingsOf = (records: Rows, found: Record<string, unknown>) =>
  records.where('emp_appraisal_details', {
    emp_id: found.id,
    year: found.year_AppDetails,
    app_flag: found.app_flag_AppDetails,
    active: true,
  })

/**
 * Whether all KPIs of a period have their final ratings. The period then keeps its KPIs and weightages: later
 * changes affect neither its rating nor what it pays.
 */
function isRatedWhole(records: Rows, emp_id: unknown, stored: readonly Row[]) {
  const employee = records.get('employee', emp_id)
  const weight = stored.reduce((sum, row) => sum + Number(row.set_weightage ?? 0), 0)
  if (!employee || Math.abs(weight - 100) >= 0.005) return false
  const hasSubmitted = (rater: Rater) => stored.every((row) => Number(row[`${rater}_status`]) === 1)
  return finalRater(records, employee, stored, hasSubmitted) !== undefined
}

/** Whether a target is met. If less is better, higher levels have lower targets. */
const isMet = (value: number, actual: number, targets: readonly { value: number }[]) =>
  targets.at(-1)!.value < targets[0]!.value ? actual <= value : actual >= value

/** Returns the highest rating of a level: 3 for "2-3". */
export const topOf = ({ rating }: Row) => Number(String(rating).split('-').at(-1))

/** Returns the months of a period, such as "Q2", "H1", "Y1" or "Apr". */
export function monthsOfPeriod(records: Records, entity: unknown, type: unknown, flag: unknown) {
  const months = monthsOfYear(records, entity)
  const parts = closingMonths(type, months, [])
  const place = Number(String(flag).slice(1))
  const part = type === 'Monthly' ? parts.find(({ month }) => month.monthname === flag) : parts[place - 1]
  if (!part) return []
  const last = months.indexOf(part.month) + 1
  return months.slice(last - part.covered, last)
}

const levelsFromBelow = (records: Records, entity: unknown) =>
  records.kept(`levels of ${String(entity)}`, ['performance_rating'], () =>
    records
      .where('performance_rating', { entity_id: entity, active: true })
      .sort((one, other) => topOf(one) - topOf(other)),
  )

/** Returns the targets of all levels in these months, from the lowest level up, and the actual result. */
function reached(
  records: Records,
  entity: unknown,
  pair: { emp_id: unknown; kpi_id: unknown; year: unknown },
  asked: ReturnType<typeof monthsOfPeriod>,
) {
  const isOfPair = (row: Row) => row.active && same(row.kpi_id, pair.kpi_id) && same(row.year, pair.year)
  const header = records
    .holding('set_target', 'emp_id', pair.emp_id)
    .findLast((row) => isOfPair(row) && !row.effective_to)
  const months = monthsOfYear(records, entity)
  const results = resultsByMonth(records, pair, header)
  const hasResult = ({ month }: { month: Month }) => results.get(monthField(month)) !== undefined
  const all = closingMonths(header?.frequency, months, header?.custom_month).filter(({ month }) =>
    asked.some(({ monthno }) => monthno === month.monthno),
  )
  // Results of two months must not be compared with the targets of three.
  const periods = all.some(hasResult) ? all.filter(hasResult) : all
  const kpi = records.get('tbl_kpi_additions', pair.kpi_id)
  const counts = countedDays(records, kpi, pair, header)
  const total = (values: ByMonth) => {
    const found = periods.flatMap(({ month, covered }) => {
      const value = values.get(monthField(month))
      return value === undefined ? [] : [{ value, weight: covered }]
    })
    return found.length ? together(kpi?.calc_method, found) : null
  }
  const targets = levelsFromBelow(records, entity).flatMap((level) => {
    const value = total(targetsByMonth(records, header, level.id, counts))
    return value === null ? [] : [{ level, value }]
  })
  return { targets, actual: total(results) }
}
