import { session } from '@/frame/session/session'
import { utcToday } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { changeWithHistory } from '../change-history'

/** A KPI that is assigned to an employee. */
export interface Assignment {
  id: Id
  department_id: Id | null
  subdepartment_id: Id | null
  employee_id: Id
  kpi_id: Id
  checked: boolean
  effective_from: string | null
  effective_to: string | null
  employee_no: string | null
  emp_full_name: string
  department_name: string | null
  subdepartment_name: string | null
  kpi_name_with_code: string
  kpi_uom_name: string | null
  kpi_skills_id: Id[] | null
  kpi_competencies_id: Id[] | null
}

/** The employee who gets a KPI, with their department. */
export interface Place {
  employee_id: Id
  department_id: Id | null
  subdepartment_id: Id | null
}

export const newAssignment = (
  { employee_id, department_id, subdepartment_id }: Place,
  kpi_id: Id,
  from: string,
) => ({
  department_id,
  subdepartment_id,
  employee_id,
  checked: true,
  kpi_id,
  created_date: utcToday(),
  created_by_id: session.number('USER_ID'),
  effective_from: from,
  effective_to: null,
  entity: session.text('ENTITY_ID'),
})

const changeAssignment = (id: Id, changes: object) =>
  changeWithHistory(
    'employee_kpi',
    id,
    { updated_date: utcToday(), updated_by_id: session.number('USER_ID'), ...changes },
    // The history entry always says `checked: true`, even if the assignment ends.
    (updated_by_id) => ({ checked: true, updated_by_id }),
  )

/** Changes the start date of an assignment. */
export const moveStart = (id: Id, effective_from: string) => changeAssignment(id, { effective_from })

/** Ends an assignment on a certain date. */
export const unassign = (id: Id, effective_to: string) =>
  changeAssignment(id, { effective_to, checked: false })
