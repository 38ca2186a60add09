/*
 * Turns the wide rows of a KPI, in which each month has its own columns, into a list with one
 * entry per employee row and period. The periods come from the frequency of the KPI, and the last
 * month of each one decides which columns are read. If the year begins in April, "Q1" therefore
 * takes its figures from "jun_target", "jun_actual" and "jun_ytd_variance".
 */
import { fixtwo_Values } from '@/kit/values/amounts'
import type { Id } from '@/kit/values/ids'
import { monthKey, periodsOf, type Frequency, type Month } from './appraisal-year'

/** An employee KPI with its monthly values, such as "apr_target", "apr_actual" and "apr_ytd_variance". */
export interface MonthlyValues {
  emp_full_name: string
  assigned_kpi: string
  origin_emp_id: Id
  origin_kpi_id: Id
  [column: string]: unknown
}

export interface MeasuredKpi {
  calculation_frequency: Frequency | '' | null
  custom_month?: string[] | null
  expandRowDetailed?: MonthlyValues[] | null
  age_variance_formula?: string | null
}

/** The target and actual of one period. */
export interface PeriodRow {
  month: string
  targets: string
  actuals: unknown
  ytd_variance: unknown
  /** How the achievement is calculated. */
  way?: string | null
  employee_id: Id
  kpi_id: Id
  emp_full_name: string
  assigned_kpi: string
}

export const monthly_dropchanges = (kpi: MeasuredKpi, months: readonly Month[]): PeriodRow[] => {
  const periods = periodsOf(kpi.calculation_frequency, months, kpi.custom_month)
  // Two employee rows with a quarterly KPI give eight entries, all four of the first employee
  // before those of the second. Missing rows or an empty frequency give an empty list.
  return (kpi.expandRowDetailed ?? []).flatMap((values) =>
    periods.map(({ name, month }) => ({
      month: name,
      targets: fixtwo_Values(values[`${monthKey(month)}_target`]),
      actuals: values[`${monthKey(month)}_actual`],
      ytd_variance: values[`${monthKey(month)}_ytd_variance`],
      way: kpi.age_variance_formula,
      employee_id: values.origin_emp_id,
      kpi_id: values.origin_kpi_id,
      emp_full_name: values.emp_full_name,
      assigned_kpi: values.assigned_kpi,
    })),
  )
}
