import type { Id } from '@/kit/values/ids'

/** A person or a KPI in one of the two lists. */
export interface Entry {
  id: Id
  name: string
}

/** Whether one person gets many KPIs, or one KPI many people. */
export type Mode = 'employee' | 'kpi'
