import { BACK, column, form, idOr, text } from '../engine/definition'
import {
  changedName,
  nameInEntity,
  newName,
  organisationMaster,
  organisationPlaces,
} from './organisation-master'

const label = { placeholder: 'Name', required: 'Region is required' }

export const region = organisationMaster({
  title: 'Regions',
  one: 'region',
  table: 'region',
  code: 'SCN_REGION',
  places: organisationPlaces('region'),
  columns: [column('Region', 'name')],
  add: form({
    heading: 'Add Region',
    fields: [text('name', 'Region', { ...label, hint: '* required' })],
    check: newName('validate_region'),
    taken: 'Region Already Exist',
    dropsTaken: true,
    record: nameInEntity,
    afterCancel: BACK,
    report: idOr('savedReg', 'closeregion'),
  }),
  edit: form({
    heading: 'Edit Region',
    fields: [text('name', 'Region', label)],
    check: changedName('validate_region'),
    taken: 'Region Already Exist',
    record: (values) => values,
    afterCancel: BACK,
  }),
  upload: {
    headings: ['Region'],
    address: 'region_upload',
    taken: ' Region already exist  ',
    done: ' Region uploaded successfully  ',
  },
})
