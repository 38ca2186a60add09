import { column } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { serviceCategoryScreens } from './screens'

/** The categories of services. They are added and edited in `ServiceCategoryForm`. */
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
