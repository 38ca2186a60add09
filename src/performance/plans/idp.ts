import { AMBER, BLUE, GREEN, GREY, RED } from '@/kit/lists/status-colours'
import type { Id } from '@/kit/values/ids'

/** A development plan: what someone wants to learn or achieve, and by when. */
export interface Plan {
  id: Id
  plans: string | null
  completion_date: string | null
  status: string | null
  skills: Id[] | null
  tbl_kpi_additions_id: Id | null
  /** Ids of users or, if departments were selected, of employees. The record does not say which. */
  assignees: Id[] | null
  department_list: Id[] | null
  employee_id: Id | null
  /** The names of the assignees, as one string. */
  assigned_to_name: string | null
  /** The name of the KPI that the plan belongs to. */
  tbl_kpi_additions: string | null
}

export const statusesToAdd = ['Yet to Start', 'Assigned', 'In progress', 'Completed']
export const statusesToEdit = ['Yet to Start', 'Completed', 'In progress', 'Assigned']

const COLOURS = new Map([
  ['In progress', BLUE],
  ['Assigned', AMBER],
  ['Completed', GREEN],
  ['Yet to Start', RED],
])
export const planColours = (status: string) => COLOURS.get(status) ?? GREY
