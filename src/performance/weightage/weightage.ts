import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { dayBefore } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import type { Id } from '@/kit/values/ids'

/** How much one KPI counts for one employee, in percent. */
export interface Weightage {
  id: Id
  department_id: Id | null
  subdepartment_id: Id | null
  employee_id: Id
  kpi_id: Id
  weightage: number
  effective_from: string | null
  effective_to: string | null
  kpi_name_with_code: string
  kpi_measures: string | null
  emp_full_name: string
  employee_no: string | null
  /** Only in the list of one KPI: the employee's number again, and the total of all their weightages. */
  emp_no: string
  total_weightage?: number | string | null
}

/** An edited line: a saved weightage that will be replaced, or a new one. */
export interface WeightageLine {
  /** The record that ends when the new one begins. Null if there is none. */
  id: Id | null
  employee_id: Id
  kpi_id: Id
  emp_no: string
  emp_full_name: string
  kpi_name_with_code: string
  effective_from: string | null
  weightage: number | string | null
  /** The highest possible value. */
  remaining_weightage: number
}

/** Parameters for all departments. An employee's weightages count wherever they were saved. */
export const ANYWHERE = { department_id: 'no_department_id', subdepartment_id: 'no_subdepartment_id' }

/** Returns the parameters that request the KPIs of an employee. */
export const kpisOf = (employee_id: Id) => ({
  branch_id: 'no_branch_id',
  ...ANYWHERE,
  employee_id,
  kpi_id: 'no_kpi_id',
  checked: true,
  entity_id: session.text('ENTITY_ID'),
})

const inOrder = (one: Weightage, other: Weightage) =>
  String(one.effective_from ?? '').localeCompare(String(other.effective_from ?? '')) ||
  Number(one.id) - Number(other.id)

/**
 * Leaves out weightages that were replaced, because the server may still list them. They have an end date,
 * but a current one that was assigned again has one, too. If all of them have one, the latest is the current
 * one.
 */
export const withoutReplaced = (rows: readonly Weightage[]): Weightage[] =>
  groupByFirst(rows, ({ employee_id, kpi_id }) => `${employee_id} ${kpi_id}`).flatMap((own) => {
    const open = own.filter(({ effective_to }) => !effective_to)
    return open.length ? open : [...own].sort(inOrder).slice(-1)
  })

/** Loads the active weightages of an employee or of a KPI. */
export const readWeightages = async (asked: { employee_id?: Id; kpi_id?: Id }) =>
  withoutReplaced(
    await rowsOrNone<Weightage>(
      $tenant.get('set_weightage/multi_filter', {
        params: {
          ...ANYWHERE,
          employee_id: 'no_employee_id',
          kpi_id: 'no_kpi_id',
          ...asked,
          active: true,
          entity_id: session.text('ENTITY_ID'),
        },
      }),
    ),
  )

/** Returns null instead of an empty list, so that a reload before a save keeps the known rows. */
export const rowsIfAny = async <Row>(reading: Promise<Row[]>) => {
  const rows = await reading
  return rows.length ? rows : null
}

/** Returns the weightage as a number. An empty field counts as 0. */
export const percentOf = ({ weightage }: { weightage: unknown }) => Number(weightage || 0)

/** Adds up weightages without floating-point errors, so that 33.3 + 33.3 + 33.4 is 100. */
export const weightageTotal = (lines: readonly { weightage: unknown }[]) =>
  Math.round(lines.reduce((sum, line) => sum + percentOf(line) * 10_000, 0)) / 10_000

/** Returns the weightage that an employee's other KPIs leave for this one. */
export const room = (total: number | string | null, current: number | string | null = 0) =>
  Math.round((100 - Number(total || 0) + Number(current || 0)) * 10_000) / 10_000

/** Names the employees whose weightages do not add up to 100 %, after one of their KPIs was set. */
export const notWhole = (lines: readonly WeightageLine[]) =>
  lines.flatMap((line) => {
    const total = weightageTotal([line, { weightage: 100 - line.remaining_weightage }])
    return total === 100 ? [] : `${line.emp_full_name} (${total} %)`
  })

export const weightageRule =
  (most = 100) =>
  (value: unknown) => {
    const percent = Number(value)
    const fits = value !== '' && value !== null && percent >= 0 && percent <= most
    return fits || `Value must be lesser than or equal to ${most}`
  }

/** Returns the new record, and the changes that end the previous one. */
export const newVersion = (
  line: WeightageLine,
  place: { department_id: Id; subdepartment_id: Id | null },
  effective_from: string,
) => ({
  created: {
    ...place,
    employee_id: line.employee_id,
    kpi_id: line.kpi_id,
    created_by_id: session.number('USER_ID'),
    effective_from,
    effective_to: null,
    weightage: percentOf(line),
    entity: session.text('ENTITY_ID'),
  },
  closed: {
    updated_by_id: session.number('USER_ID'),
    entity: session.text('ENTITY_ID'),
    effective_to: dayBefore(effective_from),
  },
})
