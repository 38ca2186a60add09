/*
 * Requests one employee's skills and competencies through the same list name, told apart only by
 * `type_of_process`, and the employee records beside them. `SkillLists` is inferred from what the
 * function returns, so a list added there reaches the type without a second declaration.
 */
import { useActiveRecords, useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { Id } from '@/kit/values/ids'
import type { ProcessType } from '@/masters/skills/skill-rows'
import type { ActiveEmployee } from './employee-name'

export interface Skill {
  id: Id
  skills_group: string | null
  skills_name: string
}

/** Loads what the tabs for skills and competencies share: both lists, and the employees to rate. */
export function useSkillLists(employee: Id) {
  const listed = (type_of_process: ProcessType) =>
    useRecordList<Skill>('employee_skills_logged_emp_id', {
      params: { logged_emp_id: employee, entity_id: session.text('ENTITY_ID'), type_of_process },
    })
  return {
    Skills: listed('Skills'),
    Competencies: listed('Competencies'),
    employees: useActiveRecords<ActiveEmployee>('employee'),
  }
}

export type SkillLists = ReturnType<typeof useSkillLists>
