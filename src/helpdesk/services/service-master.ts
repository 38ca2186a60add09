/*
 * Defines the list of services and the upload of services from a sheet. An uploaded row passes
 * through the same `serviceFields` function that derives the saved fields from a form, so time
 * limits and flags follow the same rules.
 */
import { column } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import type { Id } from '@/kit/values/ids'
import { serviceScreens } from './screens'
import { newService, serviceFields } from './service'

/**
 * The heading of the departments is a parameter because the active and inactive lists name it
 * differently.
 */
const columns = (departments: string) => [
  column('Name', 'name'),
  column('Service Category', 'service_category_name'),
  column(departments, 'department_list'),
  column('Sub Departments', 'subdepartment_list'),
  column('Person Incharge', 'person_incharge_list'),
]

/** The services for which tickets are raised. They are added and edited on separate pages. */
export const service = organisationMaster({
  title: 'Services',
  one: 'service',
  table: 'service',
  activityFallback: true,
  ...serviceScreens,
  columns: columns('Department'),
  inactiveColumns: columns('Departments'),
  upload: {
    columns: [
      { heading: 'Name', field: 'name', required: true },
      {
        heading: 'Service_category',
        field: 'service_category_id',
        required: true,
        named: { table: 'service_category', single: true },
      },
      { heading: 'Department', field: 'department_ids', required: true, named: { table: 'department' } },
      {
        heading: 'Sub_departments',
        field: 'subdepartment_ids',
        required: true,
        named: { table: 'subdepartment', blank: true, within: 'Department' },
      },
      { heading: 'Person_incharge', field: 'person_incharge', required: true, named: { table: 'users' } },
    ],
    address: 'service_upload',
    // The defaults come first, so that the fields of the row replace them. The sheet has no
    // columns for time limits, so both units stay null and `spanSeconds` returns 0. The
    // departments in `entries` are the ones against which `user_flag` is decided.
    record: (fields, { entity, entries }) => ({
      ...serviceFields(
        { ...newService(), ...fields },
        (entries.department ?? []).map(({ id }) => id as Id),
      ),
      adopt_date: null,
      master_template_id: 0,
      entity,
    }),
    taken: 'service Already Exist',
    done: 'Service uploaded successfully',
  },
})
