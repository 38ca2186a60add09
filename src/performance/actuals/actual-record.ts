import type { Id } from '@/kit/values/ids'
import type { Frequency } from '../year/appraisal-year'

/** An employee KPI with its monthly values, such as "apr_target", "apr_actual" and "apr_actual_id". */
export interface LoadedActuals {
  target_calculation_frequency: Frequency | '' | null
  /** May be missing, like `origin_kpi_id`, if all KPIs of one employee are loaded. */
  origin_emp_id: Id
  origin_kpi_id: Id
  /** The KPI. Only sent if all KPIs of one employee are loaded. */
  target_kpi_id: Id
  emp_full_name: string
  assigned_kpi: string
  kpi_uom_name?: string | null
  /** The date from which the employee has this KPI. */
  mappping_from: string | null
  target_mode_of_updation: string | null
  round_off: boolean | null
  custom_month: string[] | null
  [column: string]: unknown
}

/** A period that the employee has already rated. `app_flag` is its name, such as "Apr", "Q1" or "H2". */
export interface SelfRating {
  emp_id: Id
  kpi_id: Id
  app_flag: string
}

/** The target and actual of an employee KPI in one period. */
export interface ActualRow {
  kpi: {
    emp_full_name: string
    assigned_kpi: string
    kpi_uom_name?: string | null
    /** Null for a day without a target. */
    origin_emp_id: Id | null
    origin_kpi_id: Id | null
    target_kpi_id?: Id
    round_off?: boolean | null
  }
  /** The name of the period, such as "Apr", "Q1", "H2" or "Y1". */
  period: string
  /** Only set for daily actuals. */
  date?: string
  /** The name of the month that holds the values. For a longer period, this is its last month. */
  month: string
  target: unknown
  actual: unknown
  /** The actual as it was last loaded or saved. */
  stored: unknown
  actual_id: Id | null
  /** Why the actual cannot be edited, or an empty string if it can. */
  locked: string
  /** Whether the period is before the employee had the KPI. */
  notValid: boolean
  /** Whether the row is visible. Rows of months that are not selected are hidden, but still saved. */
  shown: boolean
}
