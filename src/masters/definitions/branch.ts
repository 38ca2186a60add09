import { BACK, column, form, idOr, text } from '../engine/definition'
import { newName, organisationMaster, organisationPlaces, otherName } from './organisation-master'

const fields = [
  text('name', 'Branch Name', { placeholder: 'Name', required: 'Branch is required' }),
  text('code', 'Code', { placeholder: 'Code', required: 'Code is required' }),
  text('location', 'Branch Address', { placeholder: 'Address', required: 'Address is required', wide: true }),
  text('contact_no', 'Contact No', { placeholder: 'Contact no' }),
  text('email', 'Email', { placeholder: 'Email' }),
]

export const branch = organisationMaster({
  title: 'Branches',
  one: 'branch',
  table: 'branch',
  code: 'SCN_BRANCH',
  places: organisationPlaces('branch', 'branch_mstr'),
  columns: [column('Name', 'name'), column('Address', 'location'), column('Email', 'email')],
  export: { file: 'Branches', columns: [column('Name', 'name'), column('Location', 'location')] },
  add: form({
    heading: 'Add Branch',
    fields,
    check: newName('validate_branch'),
    taken: 'Branch Already Exist',
    dropsTaken: true,
    record: (values, { entity }) => ({ ...values, entity }),
    afterCancel: BACK,
    report: idOr('BranchSaved', 'closeDialog'),
  }),
  edit: form({
    heading: 'Edit Branch',
    fields,
    check: otherName('validate_branch'),
    taken: 'Branch Already Exist',
    record: (values) => values,
  }),
  upload: {
    headings: ['Name'],
    optional: ['Location'],
    address: 'bulk_upload',
    more: ({ location }) => ({ location: location ?? null }),
    taken: ' Branch already exist  ',
    done: ' Branch uploaded successfully  ',
  },
})
