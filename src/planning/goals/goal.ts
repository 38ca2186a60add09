import type { NamedRecord } from '@/frame/requests/record-list'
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
export interface Goal extends Omit<GoalFields, 'uom_id' | 'kpi_type_id'> {
  id: Id
  /** The server may leave out these ids and send only the names. */
  uom_id?: Id | null
  kpi_type_id?: Id[]
  /** The names of its KPIs. Tables show only the first one. */
  kpi_type_list: string[] | null
  uom_name: string | null
  dept_name: string
}

export interface Kpi {
  id: Id
  kpi_name: string
}

/** Returns the id of the only record with this name, or undefined if there are several or none. */
function idOf<Row extends { id: Id }>(rows: readonly Row[], field: keyof Row, name: string) {
  const found = rows.filter((row) => row[field] === name)
  return found.length === 1 ? found[0]!.id : undefined
}

/** Returns a goal with the ids that the server has left out. They stay undefined if a name is ambiguous. */
export function withIds(goal: Goal, units: readonly NamedRecord[], kpis: readonly Kpi[]): Goal {
  const unit = goal.uom_name ? idOf(units, 'name', goal.uom_name) : null
  const found = (goal.kpi_type_list ?? []).map((name) => idOf(kpis, 'kpi_name', name))
  const ids = found.filter((id) => id !== undefined)
  return {
    ...goal,
    uom_id: goal.uom_id === undefined ? unit : goal.uom_id,
    kpi_type_id: goal.kpi_type_id ?? (ids.length === found.length ? ids : undefined),
  }
}
