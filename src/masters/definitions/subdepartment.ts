/*
 * Describes the sub-department master, in which a name belongs to a mandatory department, both in
 * the forms and in the sheet upload. The upload turns the department's name into its id before a
 * row becomes a record. The quick-add form reuses this definition.
 */
import { column, form, pick, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { activeRecords, organisationMaster } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [
  pick('department_id', 'Department', {
    from: activeRecords('department'),
    listedAs: 'department_name',
    required: 'Required.',
  }),
  text('name', 'Sub Department', { required: 'Required.' }),
]

export const subdepartment = organisationMaster({
  title: 'Sub-departments',
  one: 'sub-department',
  table: 'subdepartment',
  ...organisationScreens.subdepartment,
  columns: [column('Department', 'department_name'), column('Sub Department', 'name')],
  naming: 'name',
  add: form({
    heading: 'Add Sub Department',
    fields,
    // Depends on the record alone, not on its department: { id: 6, department_id: 2 } reports
    // SubDeptSaved with { id: 6, dep_id: 2 }, and a missing record reports closesubdept without
    // data.
    report: (saved) =>
      saved ? [['SubDeptSaved', { id: saved.id, dep_id: saved.department_id }]] : [['closesubdept']],
  }),
  edit: form({ heading: 'Edit Sub Department', fields }),
  upload: {
    columns: [
      {
        heading: 'Department',
        field: 'department_id',
        required: true,
        parent: { table: 'department', missing: 'Department is not available' },
      },
      { heading: 'Sub Department', field: 'name', required: true },
    ],
    address: 'subdepartment_upload',
    takesForm: true,
    taken: ' SubDepartment already exist ',
    done: 'SubDepartment uploaded successfully  ',
  },
})

export const SubDepartment = quickAddForm(subdepartment)
