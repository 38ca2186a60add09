/*
 * Describes the designation master: a list of names, an add and an edit form over the same field,
 * and an upload that needs only a name. `quickAddForm` turns the definition into the form for
 * adding one from another page.
 */
import { column, form, idOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationMaster, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [
  text('name', 'Designation', {
    placeholder: 'Name',
    hint: '* required',
    required: 'Designation is required',
    trimmed: true,
  }),
]

/**
 * Both forms use the same lookup, which does not leave out the record under edit. Updating a
 * designation without changing its name therefore ends in `Designation Already Exist`, and no PUT
 * goes out.
 */
export const designation = organisationMaster({
  title: 'Designations',
  one: 'designation',
  table: 'designation',
  ...organisationScreens.designation,
  columns: [column('Name', 'name')],
  add: form({
    heading: 'Add Designation',
    fields,
    check: sameName('validate_designation'),
    taken: 'Designation Already Exist',
    stepsBack: 'after cancelling',
    report: idOr('savedDes', 'closeDes'),
    empties: 'always',
  }),
  edit: form({
    heading: 'Edit Designation',
    fields,
    buttons: ['UPDATE', 'CANCEL'],
    check: sameName('validate_designation'),
    refusesOwnName: true,
    taken: 'Designation Already Exist',
    dropsTaken: true,
    stepsBack: 'after cancelling',
  }),
  upload: {
    columns: [{ heading: 'Name', field: 'name', required: true }],
    address: 'design_bulk_upload',
    taken: ' Designation already exist  ',
    done: ' Designation uploaded successfully  ',
  },
})

export const Designation = quickAddForm(designation)
