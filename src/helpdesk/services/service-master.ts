import { column } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import type { Id } from '@/kit/values/ids'
import { serviceScreens } from './screens'
import { newService, serviceFields } from './service'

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
  ...serviceScreens,
  columns: columns('Department'),
  inactiveColumns: columns('Departments'),
  upload: {
    headings: ['Name', 'Service_category', 'Department', 'Sub_departments', 'Person_incharge'],
    named: [
      { heading: 'Service_category', table: 'service_category', field: 'service_category_id', single: true },
      { heading: 'Department', table: 'department', field: 'department_ids' },
      {
        heading: 'Sub_departments',
        table: 'subdepartment',
        field: 'subdepartment_ids',
        blank: true,
        within: 'Department',
      },
      { heading: 'Person_incharge', table: 'users', field: 'person_incharge' },
    ],
    address: 'service_upload',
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
