import { computed } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useActiveRecords } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { RowColumn } from '@/kit/fields/RowList.vue'
import type { RowsPlace } from '../designation-rows/DesignationRowsForm.vue'

/** A role within a function, assigned to a designation. The id is 0 until the row is saved. */
export interface AssignmentRow {
  id: number
  function: number | null
  role: string
}

interface StoredAssignment {
  id: number
  function_id: number | null
  role_name: string
}

export const blankAssignment = (): AssignmentRow => ({ id: 0, function: null, role: '' })

export function useAssignmentColumns() {
  const functions = useActiveRecords('functions')
  return computed<RowColumn[]>(() => [
    { kind: 'choice', value: 'function', text: 'Select Function', items: functions },
    { kind: 'area', value: 'role', text: 'Add Role', grow: 2, lines: 2 },
  ])
}

/** Loads the active assignments of some designations, in one department or in all. */
export async function readAssignments(
  designations: (number | string)[],
  department?: number | string | null,
): Promise<AssignmentRow[]> {
  const request = $tenant.get('designation_based_copy_from_role_assignments?active=true', {
    params: {
      multidesignation: designations,
      department_id: department ? [department] : 'no_department_id',
      entity_id: session.text('ENTITY_ID'),
    },
  })
  return (await rowsOrNone<StoredAssignment>(request)).map(({ id, function_id, role_name }) => ({
    id,
    function: function_id,
    role: role_name,
  }))
}

/** Loads the assignments that a designation already has. */
export const findAssignments = async ({ designation, department }: RowsPlace) =>
  designation ? readAssignments([designation], department) : []

/**
 * Saves an assignment. `ofAll` says that the form has loaded the rows of all departments: saved ones then keep
 * their own, unless the user has chosen one for all of them.
 */
export function writeAssignment(
  { id, function: function_id, role }: AssignmentRow,
  place: RowsPlace,
  ofAll = false,
) {
  const user = session.text('USER_ID')
  const keepsOwn = id && ofAll && !place.department
  const role_assignment = {
    designation_id: place.designation,
    ...(!keepsOwn && { department_id: place.department }),
    function_id,
    role_name: role,
    ...(id ? { updated_by_id: user } : { created_by_id: user }),
    entity: session.text('ENTITY_ID'),
  }
  return id
    ? $tenant.put(path`role_assignments/${id}`, { role_assignment })
    : $tenant.post('role_assignments', { role_assignment })
}
