import { toIds, type Id } from '@/kit/values/ids'

export interface Kpi {
  id: Id
  kpi_name: string
  /** The departments that are measured by it. */
  dept_list: Id[] | null
}

/** The departments of the chosen KPIs, each once. */
export function departmentsOf(kpis: readonly Kpi[], chosen: readonly Id[]): Id[] {
  const ids = new Set(chosen.map(String))
  return [
    ...new Set(kpis.filter(({ id }) => ids.has(String(id))).flatMap(({ dept_list }) => toIds(dept_list))),
  ]
}

/** The KPIs by which none of the departments is measured. */
export function kpisOfOthers(kpis: readonly Kpi[], departments: readonly Id[]): Id[] {
  const ids = new Set(departments.map(String))
  return kpis
    .filter(({ dept_list }) => !toIds(dept_list).some((id) => ids.has(String(id))))
    .map(({ id }) => id)
}
