import type { Id } from '@/kit/values/ids'
import type { Frequency } from '../year/appraisal-year'

/** The saved target of one level. Its values are in fields such as "apr". */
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
  /** The date from which the employee has this KPI. */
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

/** One period of an employee KPI, as edited in the grid. */
export interface TargetRow {
  target: AssignedTarget
  /** The name of the period, such as "Apr" or "Q1". For daily targets, this is the month of the day. */
  period: string
  /** The month that holds the values, in lower case. For longer periods, this is the last one. */
  column: string
  /** Only set for daily targets. */
  date: string | null
  /** Whether the row is visible. Months that are not selected are hidden. */
  shown: boolean
  base_performance: number | string | null
  expected_change: number | string | null
  /** Whether the expected change is a percentage of the base. */
  base_target_toggle: boolean
  /** The values in the order of the levels. Names of levels are free text, so they are not used as keys. */
  levels: (number | string | null)[]
  /** The base, the change and the switch from which the levels were calculated, if there are any levels. */
  calculatedFrom?: string
}
