import type { Id } from '@/kit/values/ids'
import type { Frequency } from '../year/appraisal-year'

/** The stored target of one level; its values stand under the lower-case names of months. */
export interface StoredLevel {
  kpi_id: Id
  emp_id: Id
  calculation_frequency: Frequency
  base_target_toggle: boolean | null
  rating_description: string
  rating_changeflag: string | null
  [month: string]: unknown
}

export interface StoredDay {
  kpi_id: Id
  emp_id: Id
  calculation_frequency: Frequency
  freq_date: string
  freq_value: number | null
  base_target_toggle: boolean | null
  rating_description: string
  rating_changeflag: string | null
}

/** A KPI of an employee with its current target, if it has one. */
export interface AssignedTarget {
  employee_id: Id
  emp_full_name: string
  employee_no: string | null
  kpi_id: Id
  kpi_name_with_code: string
  kpi_uom_name?: string | null
  department_id: Id | null
  subdepartment_id: Id | null
  /** The day on which the employee got the KPI. */
  effective_from: string | null
  vr_set_target_id: Id | null
  vr_set_target_frequency: Frequency | '' | null
  vr_set_target_effective_from: string | null
  vr_set_target_effective_to: string | null
  vr_set_target_last_date?: string | null
  vr_set_target_year: string | null
  custom_month: string[] | null
  vr_monthly_target_dataset?: StoredLevel[] | null
  vr_daily_target_dataset?: StoredDay[] | null
}

/** One period of an employee KPI, as it is typed. */
export interface TargetRow {
  target: AssignedTarget
  /** "Apr", "Q1", or the month of a day. */
  period: string
  /** The month under which the values are kept, in lower case. */
  column: string
  /** Only daily targets have one. */
  date: string | null
  /** Months that are not chosen stay in the grid, out of sight. */
  shown: boolean
  base_performance: number | string | null
  expected_change: number | string | null
  /** The change is a percentage of the base. */
  base_target_toggle: boolean
  /** The value of each level, in the order of the levels: what people call a level is no name of ours. */
  levels: (number | string | null)[]
  /** The base, the step and the switch to which the levels belong; none as long as nothing is stored or typed. */
  reckonedFrom?: string
}
