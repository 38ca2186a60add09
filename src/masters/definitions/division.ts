import { BACK, column, form, idOr, text } from '../engine/definition'
import {
  changedName,
  nameInEntity,
  newName,
  organisationMaster,
  organisationPlaces,
} from './organisation-master'

const fields = [text('name', 'Division', { placeholder: 'Division', required: 'Division is required' })]

export const division = organisationMaster({
  title: 'Divisions',
  one: 'division',
  table: 'division',
  code: 'SCN_DIVISION',
  places: organisationPlaces('division'),
  columns: [column('Division', 'name')],
  add: form({
    heading: 'Add Division',
    fields,
    check: newName('validate_division'),
    taken: 'Division Already Exist',
    dropsTaken: true,
    record: nameInEntity,
    afterSave: BACK,
    afterCancel: BACK,
    report: idOr('DivSonSave', 'closediv'),
  }),
  edit: form({
    heading: 'Edit division',
    fields,
    check: changedName('validate_division'),
    taken: 'Division Already Exist',
    record: (values) => values,
    afterCancel: BACK,
  }),
  upload: {
    headings: ['Name'],
    address: 'division_upload',
    taken: ' Division already exist  ',
    done: ' Division uploaded successfully  ',
  },
})
