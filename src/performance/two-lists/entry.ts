import type { Id } from '@/kit/values/ids'

/** An employee or a KPI in one of the two lists. */
export interface Entry {
  id: Id
  name: string
}

/** Whether one employee is selected with several KPIs, or one KPI with several employees. */
export type Mode = 'employee' | 'kpi'
