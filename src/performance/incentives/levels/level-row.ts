import { fixtwo, fixtwo_Values_amt } from '@/kit/values/amounts'
import { session } from '@/frame/session/session'
import type { Column } from '@/kit/lists/record-rows'
import { sameId, type Id } from '@/kit/values/ids'
import type { RatingLevel } from '../../scorecard/rating-set'
import { numberOf, type Typed } from '../policies/slabs'
import { baseOf, expected_change_loop, type BasePolicy, type LevelTerms } from './level-amounts'

export const BASE_POLICIES: readonly { value: BasePolicy; title: string }[] = [
  { value: 'adhoc', title: 'Adhoc' },
  { value: 'percentage', title: '% of salary' },
  { value: 'no_of_months', title: 'No of months' },
]

/** An employee with the terms of their rating-based incentive. */
export interface LevelRow extends LevelTerms {
  id: Id
  employee_id: Id
  emp_full_name: string
  designation_name: string | null
  effective_from: string | null
  effective_to: string | null
  /** Saved fields that are sent back unchanged, such as the employee's department. */
  carried: Record<string, unknown>
}

const CARRIED = [
  'designation_id',
  'branch_id',
  'department_id',
  'subdepartment_id',
  'performance_rating',
  'policy_id',
]

interface StoredDetail {
  id: Id
  employee_id: Id
  emp_full_name: string
  designation_name: string | null
  type_of_policy: BasePolicy
  avg_salary?: Typed
  average_salary_v?: Typed
  percentage: Typed
  no_of_months: Typed
  base_amount: Typed
  base_target_toggle: boolean | null
  change_value: Typed
  threshold_performance: Id | null
  effective_from: string | null
  effective_to: string | null
}

export const toLevelRow = (stored: StoredDetail): LevelRow => ({
  id: stored.id,
  employee_id: stored.employee_id,
  emp_full_name: stored.emp_full_name,
  designation_name: stored.designation_name,
  average_salary: fixtwo(stored.avg_salary ?? stored.average_salary_v),
  type_of_policy: stored.type_of_policy,
  baselvl_amt: stored.base_amount,
  percentage_of_salary: stored.percentage,
  no_of_months_from_salary: stored.no_of_months,
  base_incentive_toggle: Boolean(stored.base_target_toggle),
  change_value: stored.change_value,
  threshold_performance: stored.threshold_performance,
  effective_from: stored.effective_from,
  effective_to: stored.effective_to,
  carried: Object.fromEntries(CARRIED.map((name) => [name, Reflect.get(stored, name) ?? null])),
})

/**
 * Returns the row with a different type. The previous amounts are removed, because they do not apply to it.
 */
export const withType = (row: LevelRow, type_of_policy: BasePolicy): LevelRow => ({
  ...row,
  type_of_policy,
  baselvl_amt: null,
  change_value: null,
  percentage_of_salary: null,
  no_of_months_from_salary: null,
})

/** Returns the record that replaces an employee's current incentive. */
export const detailRecord = (row: LevelRow, effective_from: string | null) => ({
  employee_id: row.employee_id,
  ...row.carried,
  type_of_policy: row.type_of_policy,
  percentage: numberOf(row.percentage_of_salary),
  no_of_months: numberOf(row.no_of_months_from_salary),
  base_amount: baseOf(row),
  base_target_toggle: row.base_incentive_toggle,
  change_value: numberOf(row.change_value),
  threshold_performance: row.threshold_performance,
  effective_from,
  entity: session.text('ENTITY_ID'),
  created_by: session.text('USER_ID'),
})

/** The field from which the base amount is calculated, or null if the amount is entered directly. */
export const baseField = {
  adhoc: null,
  percentage: { text: '% of salary', value: 'percentage_of_salary' },
  no_of_months: { text: 'No of months', value: 'no_of_months_from_salary' },
} as const

/** Returns a column for each level. Its key is the position, because ratings are free text. */
export const levelColumns = (levels: readonly RatingLevel[]): Column<LevelRow>[] =>
  levels.map(({ rating }, place) => ({
    text: String(rating),
    value: `level ${place}`,
    align: 'end',
    sortable: false,
    format: (_, row) => fixtwo_Values_amt(expected_change_loop(row, levels)[place]),
  }))

const thresholdColumn = (levels: readonly RatingLevel[]): Column<LevelRow> => ({
  text: 'Threshold Performance',
  value: 'threshold_performance',
  format: (id) => String(levels.find((level) => sameId(level.id, id as Id))?.rating ?? ''),
})

const end = (text: string, value: string): Column<LevelRow> => ({ text, value, align: 'end' })

/** Returns the columns before the levels. With `type`, base fields of other types are left out. */
export function termColumns(levels: readonly RatingLevel[], type?: BasePolicy): Column<LevelRow>[] {
  const ways = [baseField.percentage, baseField.no_of_months]
  return [
    { ...end('Average Salary', 'average_salary'), format: fixtwo_Values_amt },
    thresholdColumn(levels),
    ...ways.filter((way) => !type || way === baseField[type]).map(({ text, value }) => end(text, value)),
    { ...end('Base Level', 'baselvl_amt'), format: (_, row) => fixtwo_Values_amt(baseOf(row)) },
    { text: 'Amt/%', value: 'base_incentive_toggle', format: (percent) => (percent ? '%' : 'Amt') },
    end('Change value', 'change_value'),
  ]
}
