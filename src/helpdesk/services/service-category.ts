import { column } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { serviceCategoryScreens } from './screens'

/** What the services of a department are filed under; its form is a screen of its own. */
export const serviceCategory = organisationMaster({
  title: 'Service categories',
  one: 'service category',
  table: 'service_category',
  ...serviceCategoryScreens,
  columns: [
    column('Service Category', 'name'),
    column('Description', 'description'),
    column('Department', 'department_name'),
  ],
  upload: {
    headings: ['Service_category'],
    optional: ['Description'],
    address: 'service_category_upload',
    parent: {
      heading: 'Department',
      table: 'department',
      field: 'department_id',
      missing: 'Department not available',
    },
    taken: 'ServiceCategory  already exist',
    done: 'ServiceCategory uploaded successfully',
  },
})
