/*
 * Defines the branch master: its list, its export, the add and edit forms, and the upload. Both
 * forms take the same field list, while each has its own duplicate check. The finished definition
 * also feeds the quick-add form exported at the end.
 */
import { column, form, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationMaster, sameName, sameNameIfChanged } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

/**
 * Shared by the add and edit forms, so a change here reaches both. The upload has its own column
 * list and does not follow it.
 */
const fields = [
  text('name', 'Branch Name', { placeholder: 'Name', required: 'Branch is required' }),
  text('code', 'Code', { placeholder: 'Code', required: 'Code is required' }),
  text('location', 'Branch Address', { placeholder: 'Address', required: 'Address is required', wide: true }),
  text('contact_no', 'Contact No', { placeholder: 'Contact no' }),
  text('email', 'Email', { placeholder: 'Email' }),
]

/**
 * Keys written after the spread win over equal keys in the shared screen settings; title, one and
 * table stand before it and would lose.
 */
export const branch = organisationMaster({
  title: 'Branches',
  one: 'branch',
  table: 'branch',
  ...organisationScreens.branch,
  columns: [column('Name', 'name'), column('Address', 'location'), column('Email', 'email')],
  export: { file: 'Branches', columns: [column('Name', 'name'), column('Location', 'location')] },
  add: form({
    heading: 'Add Branch',
    fields,
    check: sameName('validate_branch'),
    taken: 'Branch Already Exist',
    stepsBack: 'after cancelling',
    report: idOr('BranchSaved', 'closeDialog'),
  }),
  edit: form({
    heading: 'Edit Branch',
    fields,
    check: sameNameIfChanged('validate_branch'),
    taken: 'Branch Already Exist',
  }),
  upload: {
    columns: [
      { heading: 'Name', field: 'name', required: true },
      { heading: 'Location', field: 'location' },
    ],
    address: 'bulk_upload',
    taken: ' Branch already exist  ',
    done: ' Branch uploaded successfully  ',
  },
})

export const BranchAdd = quickAddForm(branch)
