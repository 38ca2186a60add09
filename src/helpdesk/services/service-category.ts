import { column } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { serviceCategoryScreens } from './screens'

/** The categories of services. They are added and edited in `ServiceCategoryForm`. */
export const serviceCategory = organisationMaster({
  title: 'Service categories',
  one: 'service category',
  table: 'service_category',
  activityFallback: true,
  ...serviceCategoryScreens,
  columns: [
    column('Service Category', 'name'),
    column('Description', 'description'),
    column('Department', 'department_name'),
  ],
  upload: {
    columns: [
      { heading: 'Service_category', field: 'name', required: true },
      { heading: 'Description', field: 'description' },
      {
        heading: 'Department',
        field: 'department_id',
        parent: { table: 'department', missing: 'Department not available' },
      },
    ],
    address: 'service_category_upload',
    taken: 'ServiceCategory  already exist',
    done: 'ServiceCategory uploaded successfully',
  },
})
