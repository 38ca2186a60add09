import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { RowsPlace } from '../designation-rows/DesignationRowsForm.vue'

/** What a designation can need: skills and competencies. */
export const PROCESS_TYPES = ['Skills', 'Competencies'] as const
export type ProcessType = (typeof PROCESS_TYPES)[number]

/** Returns the master with the groups of a type. Rows store only the name of their group. */
export const groupTable = (type: ProcessType) => (type === 'Skills' ? 'skillsgroup' : 'competencies')

/** A skill or competency. The id is 0 until it is saved. */
export interface SkillRow {
  id: Id
  skills_group: string | null
  skills_name: string
}

export const blankSkill = (): SkillRow => ({ id: 0, skills_group: null, skills_name: '' })

/** Loads the skills or competencies of some designations, in one department or in all. */
export async function readSkills(type: ProcessType, designations: Id[], department?: Id | null) {
  const request = $tenant.get('designation_based_copy_from_skills?active=true', {
    params: {
      type_of_process: type,
      entity_id: session.text('ENTITY_ID'),
      multidesignation: designations,
      department_id: department ? [department] : 'no_department_id',
    },
  })
  return (await rowsOrNone<SkillRow>(request)).map(({ id, skills_group, skills_name }) => ({
    id,
    skills_group,
    skills_name,
  }))
}

/** Loads the skills or competencies that this designation already has. */
export const findSkills = async (type: ProcessType, { designation, department }: RowsPlace) =>
  designation ? readSkills(type, [designation], department) : []

export function writeSkill(type: ProcessType, { designation, department }: RowsPlace, row: SkillRow) {
  const user = session.text('USER_ID')
  const skills = {
    type_of_process: type,
    designation_id: designation,
    department_id: department,
    skills_group: row.skills_group,
    skills_name: row.skills_name,
    ...(row.id ? { updated_by_id: user } : { created_by_id: user }),
    entity: session.text('ENTITY_ID'),
  }
  return row.id ? $tenant.put(path`skills/${row.id}`, { skills }) : $tenant.post('skills', { skills })
}
