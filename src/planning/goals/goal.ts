import type { Id } from '@/kit/values/ids'

export const GOAL_PERIODS = ['Monthly', 'Quarterly', 'Half-yearly', 'Annual'] as const
export type GoalPeriod = (typeof GOAL_PERIODS)[number]

/** The fields of a goal that users fill in. */
export interface GoalFields {
  goal: string
  uom_id: Id | null
  kpi_type_id: Id[]
  department_id: Id | null
  period: GoalPeriod | null
}

/** A goal as lists contain it, with the names of its KPIs, unit and department. */
export interface Goal extends GoalFields {
  id: Id
  /** The names of its KPIs. Tables show only the first one. */
  kpi_type_list: string[]
  uom_name: string
  dept_name: string
}
