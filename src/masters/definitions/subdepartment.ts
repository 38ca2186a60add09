import { column, form, pick, text } from '../engine/definition'
import { activeRecords, organisationMaster } from './organisation-master'

const fields = [
  pick('department_id', 'Department', { from: activeRecords('department'), required: 'Required.' }),
  text('name', 'Sub Department', { required: 'Required.' }),
]

export const subdepartment = organisationMaster({
  title: 'Sub-departments',
  one: 'sub-department',
  table: 'subdepartment',
  code: 'SCN_SUB_DEPARTMENT',
  places: {
    landing: { path: '/subdepartment', name: 'sub_department_landing' },
    add: { path: '/subdepartment/add', name: 'sub_department_add' },
    edit: { path: '/subdepartment/edit/:id', name: 'sub_department_edit' },
  },
  columns: [column('Department', 'department_name'), column('Sub Department', 'name')],
  naming: 'name',
  add: form({
    heading: 'Add Sub Department',
    fields,
    record: (values, { entity }) => ({ ...values, entity }),
  }),
  edit: form({ heading: 'Edit Sub Department', fields, record: (values) => values }),
  upload: {
    headings: ['Department', 'Sub Department'],
    named: 'Sub Department',
    address: 'subdepartment_upload',
    parent: {
      heading: 'Department',
      table: 'department',
      field: 'department_id',
      missing: 'Department is not available',
    },
    taken: ' SubDepartment already exist ',
    done: 'SubDepartment uploaded successfully  ',
  },
})
