import type { Id } from '@/kit/values/ids'
import type { Frequency } from '../year/appraisal-year'

/** An employee KPI with its targets and results by month: "apr_target", "apr_actual", "apr_actual_id" … */
export interface LoadedActuals {
  target_calculation_frequency: Frequency | '' | null
  origin_emp_id: Id
  origin_kpi_id: Id
  target_kpi_id: Id
  emp_full_name: string
  assigned_kpi: string
  /** The day on which the employee got the KPI. */
  mappping_from: string | null
  target_mode_of_updation: string | null
  round_off: boolean | null
  custom_month: string[] | null
  [column: string]: unknown
}

/** A period that an employee has rated already: "Apr", "Q1", "H2" … */
export interface SelfRating {
  emp_id: Id
  kpi_id: Id
  app_flag: string
}

/** What has been reached in one period of an employee KPI. */
export interface ActualRow {
  kpi: {
    emp_full_name: string
    assigned_kpi: string
    /** Nobody's, where a day has no target. */
    origin_emp_id: Id | null
    origin_kpi_id: Id | null
    target_kpi_id?: Id
    round_off?: boolean | null
  }
  /** "Apr", "Q1", "H2", "Y1" */
  period: string
  /** Only results of single days have one. */
  date?: string
  /** Name of the month under which the values are kept. */
  month: string
  target: unknown
  actual: unknown
  /** The result as it was read or saved last. */
  stored: unknown
  actual_id: Id | null
  /** Why nothing can be typed; empty where it can. */
  locked: string
  /** The employee had not got the KPI yet. */
  notValid: boolean
  /** Months that are not chosen stay in the grid, out of sight. */
  shown: boolean
}
