import type { Id } from '@/kit/values/ids'
import type { ActualRow } from './actual-record'

/** The target and actual of an employee KPI for one day. */
export interface StoredDay {
  emp_full_name: string
  assigned_kpi: string
  kpi_uom_name?: string | null
  target_freq_month: string
  target_freq_date: string
  targets: number | null
  actuals: number | string | null
  /** Null if the day has no target. */
  target_emp_id: Id | null
  target_kpi_id: Id | null
}

export const dayRow = (day: StoredDay): ActualRow => ({
  kpi: {
    emp_full_name: day.emp_full_name,
    assigned_kpi: day.assigned_kpi,
    kpi_uom_name: day.kpi_uom_name,
    origin_emp_id: day.target_emp_id,
    origin_kpi_id: day.target_kpi_id,
  },
  period: day.target_freq_month,
  month: day.target_freq_month,
  date: day.target_freq_date,
  target: day.targets,
  actual: day.actuals,
  stored: day.actuals,
  actual_id: null,
  locked: '',
  notValid: false,
  shown: true,
})

/** Returns the actuals to save. Days without a target are left out. */
export const dailyRecords = (rows: readonly ActualRow[], year: string, entity: string) =>
  rows.flatMap(({ kpi: { origin_emp_id: emp_id, origin_kpi_id: kpi_id }, date, month, actual }) =>
    emp_id && kpi_id ? [{ freq_date: date, freq_month: month, actual, kpi_id, year, emp_id, entity }] : [],
  )

/**
 * Groups the employees and KPIs whose old daily actuals will be deactivated. A request deactivates every KPI
 * in it for every employee in it, so only employees with the same KPIs can share one.
 */
export function replacedTogether(records: readonly { emp_id: Id; kpi_id: Id }[]) {
  const kpis = new Map<Id, Set<Id>>()
  for (const { emp_id, kpi_id } of records) kpis.set(emp_id, (kpis.get(emp_id) ?? new Set()).add(kpi_id))
  const groups = new Map<string, { kpi_id: Id[]; emp_id: Id[] }>()
  for (const [emp_id, own] of kpis) {
    const key = [...own].map(String).sort().join()
    const group = groups.get(key)
    if (group) group.emp_id.push(emp_id)
    else groups.set(key, { kpi_id: [...own], emp_id: [emp_id] })
  }
  return [...groups.values()]
}
