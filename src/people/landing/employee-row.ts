import type { Id } from '@/kit/values/ids'
import { fullName } from '@/frame/people/user-name'
import type { FutureUser } from '../users/create-user'

/** An employee in the server's lists, with the fields that this page uses. */
export interface ListedEmployee {
  id: Id
  empno: string
  name: string
  last_name?: string | null
  email: string
  designation?: Id | null
  designation_name?: string | null
  department?: Id | null
  department_name?: string | null
  subdepartment?: Id | null
  subdepartment_name?: string | null
  branch?: Id | null
  branch_name?: string | null
  appraiser1?: Id | null
  appraiser1_name?: string | null
  appraiser2_name?: string | null
  reviewer?: Id | null
  reviewer_name?: string | null
  reporting_to?: Id | null
  higher_position?: boolean | number | null
  is_user?: boolean | number | null
  tbd_position?: unknown
  tbd_id?: Id | null
  refno?: string | null
  /** How many people report to the employee. */
  parentEmployee?: number
  profile_pic?: unknown
  secondary_branch?: Id[] | null
  secondary_route?: Id[] | null
  effectivefrom?: string | null
}

/** An employee as the list shows them and passes them to the dialogs. */
export type EmployeeRow = ReturnType<typeof employeeRow>

export const employeeRow = (record: ListedEmployee) =>
  ({
    id: record.id,
    EmpNo: record.empno,
    Name: `${record.empno} - ${fullName(record)}`,
    Email: record.email,
    Designation: record.designation_name,
    Department: record.department_name,
    Subdepartment: record.subdepartment_name,
    Branch: record.branch_name,
    Appraiser1: record.appraiser1_name,
    Appraiser2: record.appraiser2_name,
    Reviewer: record.reviewer_name,
    designation: record.designation,
    department: record.department,
    subdepartment: record.subdepartment,
    branch: record.branch,
    effectivefrom: record.effectivefrom,
    is_user: record.is_user,
    reporting_to: record.reporting_to,
    higher_position: record.higher_position,
    tbd_position: record.tbd_position,
    tbd_id: record.tbd_id,
    refno: record.refno,
    parentEmployee: record.parentEmployee,
    Profile_Pic: record.profile_pic,
    secondary_branch: record.secondary_branch,
    secondary_route: record.secondary_route,
  }) satisfies FutureUser & Record<string, unknown>

/** Leaves out the start date of the reporting line, so that no resignation date is saved on inactivation. */
export const incompleteRow = (record: ListedEmployee): EmployeeRow =>
  employeeRow({ ...record, effectivefrom: undefined })

/** The number of an inactive employee is not part of the name, but has its own column. */
export const inactiveRow = (record: ListedEmployee): EmployeeRow => ({
  ...employeeRow(record),
  Name: fullName(record),
})
