import { column, form, pick, picks, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { Department } from '@/masters/definitions/department'
import {
  activeRecords,
  organisationMaster,
  othersOfSameName,
  sameName,
} from '@/masters/groups/organisation-master'
import type { Given } from '@/frame/masters/given'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { serviceCategoryScreens } from './screens'

const fields = [
  text('name', 'Service Category', { placeholder: 'Name', required: 'Service Category is required' }),
  text('description', 'Description', { placeholder: 'Description' }),
  pick('department_id', 'Select Department', {
    from: activeRecords('department'),
    quickAdd: {
      ...{ form: Department, saved: 'DeptSaved', closed: 'closeDept' },
      ...{ adds: 'Department', code: 'SCN_DEPARTMENT' },
    },
  }),
  picks('tbl_kpi_additions_id', 'Select Kpi', {
    from: ({ entity }, { department_id }) =>
      path`tbl_kpi_addition/filter_by_department?department_id=${department_id ?? 'no_department_id'}&subdepartment_id=no_subdepartment_id&entity_id=${entity}`,
    shows: 'kpi_name_with_code',
    lasting: true,
  }),
]

/** A department that is no longer in use is none; while the list is not read, nobody can tell. */
function lacks({ department_id }: { department_id: Id | null }, { entries }: Given) {
  const isChosen = entries.department_id
    ? entries.department_id.some(({ id }) => sameId(id as Id, department_id))
    : department_id !== null
  return isChosen ? null : 'Please Select Department'
}

/** What the services of a department are filed under. */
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
  add: form({
    heading: 'Add Service Category',
    fields,
    check: sameName('validate_service_category'),
    taken: 'Service Category Already Exist',
    lacks,
    showsStoredAgain: true,
    stepsBack: 'always',
    staysFilled: false,
    report: (saved) =>
      saved ? [['SerCatSaved', { id: saved.id, dep_id: saved.department }]] : [['closeservice']],
  }),
  edit: form({
    heading: 'Edit Service Category',
    fields,
    values: ({ department }) => ({ department_id: department as number | null }),
    check: othersOfSameName('validate_service_category'),
    taken: 'Service Category Already Exist',
    lacks,
    showsStoredAgain: true,
    stepsBack: 'after cancelling',
  }),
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

/** The add form, as services and tickets show it beside their categories. */
export const Category = quickAddForm(serviceCategory)
