/*
 * Describes the department master as data: list columns, add and edit forms with their lookups for
 * a taken name, a workbook upload, and the check `peopleIn` for employees still assigned to a
 * department. The definition also goes through `quickAddForm`, so one description serves both the
 * department screens and the form for adding a department elsewhere.
 */
import { column, form, pick, text, type StoredRecord } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import {
  activeRecords,
  organisationMaster,
  sameName,
  sameNameIfChanged,
} from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

/** Returns a message if people work in a department: pages that ask for a department would not find them. */
async function peopleIn(id: Id): Promise<string> {
  const params = { active: true, entity_id: session.text('ENTITY_ID'), dept_id: [id] }
  const people = await rowsOrNone($tenant.get('employee_gets_department', { params }))
  // An empty string means that nobody is in the way; with three people found, the message ends in
  // `3.`
  return people.length ? `Employees to move to another department first: ${people.length}.` : ''
}

const name = text('name', 'Department', { placeholder: 'Name', required: 'Department is required' })

/**
 * `stored` prefers the top-level id because `report` passes `saved.id` on. An id of 5 gives
 * `DeptSaved` with 5 on `/service/add`, but a bare `closeDept` on `/ticket/add` or if there is no
 * record. The edit form looks a name up only if it changed, so a department can be saved under its
 * own name.
 */
export const department = organisationMaster({
  title: 'Departments',
  one: 'department',
  table: 'department',
  ...organisationScreens.department,
  columns: [column('Name', 'name'), column('Branch', 'branch')],
  add: form({
    heading: 'Add Department',
    fields: [name],
    check: sameName('validate_department'),
    taken: 'Department Already Exist',
    // This response has the new id next to `data`.
    stored: ({ id, data }) => (id ? { id } : (data ?? null)) as StoredRecord | null,
    // The form for new tickets only reloads its list on the closing event.
    report: (saved, page) => (saved && page !== '/ticket/add' ? [['DeptSaved', saved.id]] : [['closeDept']]),
    empties: 'always',
  }),
  edit: form({
    heading: 'Edit Department',
    fields: [name, pick('branch_id', 'Branch', { from: activeRecords('branch') })],
    check: sameNameIfChanged('validate_department'),
    taken: 'Department Already Exist',
  }),
  ends: peopleIn,
  upload: {
    columns: [
      { heading: 'Name', field: 'name', required: true },
      { heading: 'Branch', field: 'branch_id', parent: { table: 'branch', missing: 'Branch not available' } },
    ],
    address: 'department_upload',
    taken: ' Department already exist  ',
    done: ' Department uploaded successfully  ',
  },
})

export const Department = quickAddForm(department)
