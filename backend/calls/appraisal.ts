import type { Call, Calls } from '../engine/call'
import { Refusal } from '../engine/refusal'
import type { Records } from '../engine/records'
import type { Table } from '../engine/schema'
import type { Row } from '../engine/store'
import { same } from '../engine/values'
import { closingMonths, monthField, monthsOfYear } from '../mechanisms/appraisal-year'
import { change } from '../mechanisms/change'
import { list } from '../mechanisms/list'
import { addRow, changeRow } from '../mechanisms/write'
import { findTable } from '../tables'

const ratings = findTable('emp_appraisal_details')
/** Who may rate whom follows from the employee's record, not from roles. */
const rated: Table = { ...ratings, screen: undefined, personal: undefined }

const RATERS = { self: 'id', app1: 'appraiser1', app2: 'appraiser2', reviewer: 'reviewer' } as const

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
    return change('emp_appraisal_details', {
      by: 'year apptype=app_type appflag=app_flag entity_id employee_id=emp_id',
      where: { active: true },
      set: { active: false },
    })(call)
  },
  'POST emp_appraisal_details': (call) => {
    checkRater(call)
    return { data: addRow(call, rated, call.body) }
  },
  'PUT emp_appraisal_details/:id': (call) => {
    checkRater(call)
    return { data: changeRow(call, rated, call.path.id, call.body) }
  },
  'GET usp_view_scorecard_Manual': (call) => ({ data: scorecard(call) }),
}

const topOf = ({ rating }: Row) => Number(String(rating).split('-').at(-1))

/** Whether the signed-in employee has a role for somebody. */
const isRater = ({ records, user }: Call, employee: Row, key: keyof typeof RATERS) => {
  const { emp_ref_no } = user.record
  const own = emp_ref_no ? records.holding('employee', 'refno', emp_ref_no) : []
  return own.some(({ id }) => same(id, employee[RATERS[key]]))
}

/** Every rater writes only the ratings of the own role. */
function checkRater(call: Call) {
  const sent = (call.body.emp_appraisal_details ?? {}) as Record<string, unknown>
  const employee = call.records.get('employee', sent.emp_id)
  const keys = (Object.keys(RATERS) as (keyof typeof RATERS)[]).filter((key) =>
    Object.keys(sent).some((name) => name.startsWith(`${key}_`)),
  )
  if (!employee || !keys.length || keys.some((key) => !isRater(call, employee, key)))
    throw new Refusal(403, 'This is the rating of somebody else')
}

/** The KPIs of an employee in a period, with what was reached and everybody's ratings. */
function scorecard({ records, query }: Call) {
  const [emp_id, year] = [query.one('employee_id'), query.one('year')]
  const [app_type, app_flag] = [query.one('apptype'), query.one('appflag')]
  const entity_id = query.one('entity_id')
  const level = query.one('rating_sept_id')
  const period = { emp_id, year, app_type, app_flag, active: true }
  const months = monthsOfPeriod(records, entity_id, app_type, app_flag)
  const stored = records.where('emp_appraisal_details', period)
  return records.where('employee_kpis', { employee_id: emp_id, checked: true, active: true }).map((row) => {
    const { kpi_id, department_id, subdepartment_id } = row
    const kpi = records.get('tbl_kpi_additions', kpi_id)
    const own = stored.findLast((one) => same(one.kpi_id, kpi_id))
    const { targets, actual } = reached(records, { emp_id, kpi_id, year }, months)
    const weightage = records
      .where('set_weightages', { employee_id: emp_id, kpi_id, active: true })
      .findLast(({ effective_to }) => !effective_to)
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
function monthsOfPeriod(records: Records, entity: unknown, type: unknown, flag: unknown) {
  const months = monthsOfYear(records, entity)
  const parts = closingMonths(type, months, [])
  const place = Number(String(flag).slice(1))
  const part = type === 'Monthly' ? parts.find(({ month }) => month.monthname === flag) : parts[place - 1]
  if (!part) return []
  const last = months.indexOf(part.month) + 1
  return months.slice(last - part.covered, last)
}

/** What every level asked for in these months, from the lowest up, and what came of it. */
function reached(records: Records, pair: object, months: ReturnType<typeof monthsOfPeriod>) {
  const header = records
    .where('set_target', { ...pair, active: true })
    .findLast(({ effective_to }) => !effective_to)
  const names = months.map(({ monthname }) => monthname)
  const results = records
    .where('monthly_actual', { ...pair, active: true })
    .filter(({ month }) => names.includes(String(month)))
  const rows = header ? records.holding('monthly_target', 'set_target_id', header.id) : []
  const targets = rows
    .filter(({ active }) => active)
    .flatMap((row) => {
      const level = records.get('performance_rating', row.rating_id)
      const value = months.reduce((sum, month) => sum + Number(row[monthField(month)] ?? 0), 0)
      return level ? [{ level, value }] : []
    })
    .toSorted((one, other) => topOf(one.level) - topOf(other.level))
  const sum = results.reduce((all, { actual }) => all + Number(actual ?? 0), 0)
  return { targets, actual: results.length ? sum : null }
}
