import { sameId, type Id } from '@/kit/values/ids'
import type { EmployeeRow } from './employee-row'

/** The place for incomplete employees. If a field is null, they keep what they have. */
export interface Place {
  branch: Id | null
  department: Id | null
  designation: Id | null
}

export function placeBody(row: EmployeeRow, place: Place) {
  const department_id = place.department ?? row.department ?? null
  const designation_id = place.designation ?? row.designation ?? null
  return {
    department_id,
    designation_id,
    // A sub-department belongs to only one department.
    subdepartment_id: sameId(department_id, row.department) ? (row.subdepartment ?? null) : null,
    branch_id: place.branch ?? row.branch ?? null,
    upload_flag: !department_id || !designation_id,
  }
}
