import { path } from '@/kit/path'
import { BACK, column, form, idOr, text } from '../engine/definition'
import { nameInEntity, newName, organisationMaster, organisationPlaces } from './organisation-master'

const fields = [
  text('name', 'Designation', {
    placeholder: 'Name',
    hint: '* required',
    required: 'Designation is required',
    trimmed: true,
  }),
]

export const designation = organisationMaster({
  title: 'Designations',
  one: 'designation',
  table: 'designation',
  code: 'SCN_DESIGNATION',
  places: organisationPlaces('designation', 'designation_mstr'),
  columns: [column('Name', 'name')],
  add: form({
    heading: 'Add Designation',
    fields,
    check: newName('validate_designation'),
    taken: 'Designation Already Exist',
    dropsTaken: true,
    record: nameInEntity,
    afterCancel: BACK,
    report: idOr('savedDes', 'closeDes'),
    empties: 'always',
  }),
  edit: form({
    heading: 'Edit Designation',
    fields,
    buttons: ['UPDATE', 'CANCEL'],
    check: ({ name }, { entity }) => path`validate_designation/${name.toLowerCase()}/${entity}`,
    refusesOwnName: true,
    taken: 'Designation Already Exist',
    dropsTaken: true,
    record: (values) => values,
    afterCancel: BACK,
  }),
  upload: {
    headings: ['Name'],
    address: 'design_bulk_upload',
    taken: ' Designation already exist  ',
    done: ' Designation uploaded successfully  ',
  },
})
