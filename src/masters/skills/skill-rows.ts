import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { RowsPlace } from '../designation-rows/DesignationRowsForm.vue'

/** What a row states of a designation: a skill, or a competency. */
export const PROCESS_TYPES = ['Skills', 'Competencies'] as const
export type ProcessType = (typeof PROCESS_TYPES)[number]

/** The master that holds the groups of a type. A row keeps its group by name, whatever becomes of the group. */
export const groupTable = (type: ProcessType) => (type === 'Skills' ? 'skillsgroup' : 'competencies')

export interface SkillRow {
  skills_group: string | null
  skills_name: string
}

export const blankSkill = (): SkillRow => ({ skills_group: null, skills_name: '' })

export const addSkill = (type: ProcessType, { designation, department }: RowsPlace, row: SkillRow) =>
  $tenant.post('skills', {
    skills: {
      type_of_process: type,
      designation_id: designation,
      department_id: department,
      skills_group: row.skills_group,
      skills_name: row.skills_name,
      created_by_id: session.text('USER_ID'),
      entity: session.text('ENTITY_ID'),
    },
  })
