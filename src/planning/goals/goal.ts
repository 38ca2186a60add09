import type { Id } from '@/kit/values/ids'

export const GOAL_PERIODS = ['Monthly', 'Quarterly', 'Half-yearly', 'Annual'] as const
export type GoalPeriod = (typeof GOAL_PERIODS)[number]

/** What is entered for a goal. */
export interface GoalFields {
  goal: string
  uom_id: Id | null
  kpi_type_id: Id[]
  department_id: Id | null
  period: GoalPeriod | null
}

/** Something to reach, as lists answer it: with the names of what it is measured by. */
export interface Goal extends GoalFields {
  id: Id
  /** The names of its KPIs; the first one stands for the goal in tables. */
  kpi_type_list: string[]
  uom_name: string
  dept_name: string
}
