import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'

export interface Kpi {
  id: Id
  kpi_name: string
  /** The departments that are measured by this KPI. */
  dept_list: Id[] | null
}

export type Kpis = ListedRows<Kpi>

/** Loads the active KPIs of the entity, or none if the screen does not offer them. */
export const useKpis = (areChosen: boolean): Kpis =>
  useRecordList<Kpi>(
    areChosen ? path`tbl_kpi_additions?active=true&entity_id=${session.text('ENTITY_ID')}` : '',
  )

/** Returns the departments of the chosen KPIs, without duplicates. */
export function departmentsOf(kpis: readonly Kpi[], chosen: readonly Id[]): Id[] {
  const ids = new Set(chosen.map(String))
  return [
    ...new Set(kpis.filter(({ id }) => ids.has(String(id))).flatMap(({ dept_list }) => toIds(dept_list))),
  ]
}

/** Returns the KPIs that measure none of the departments. */
export function kpisOfOthers(kpis: readonly Kpi[], departments: readonly Id[]): Id[] {
  const ids = new Set(departments.map(String))
  return kpis
    .filter(({ dept_list }) => !toIds(dept_list).some((id) => ids.has(String(id))))
    .map(({ id }) => id)
}
