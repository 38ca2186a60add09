import { path } from '@/kit/path'
import { BACK, column, form, idOr, SERIAL_NUMBER, text } from '../engine/definition'
import { organisationMaster, organisationPlaces } from './organisation-master'

export const region = organisationMaster({
  title: 'Regions',
  one: 'region',
  table: 'region',
  code: 'SCN_REGION',
  places: organisationPlaces('region'),
  columns: [column('Region', 'name')],
  export: { file: 'Regions', columns: [SERIAL_NUMBER, column('Region', 'name')] },
  add: form({
    heading: 'Add Region',
    fields: [
      text('name', 'Region', { placeholder: 'Name', required: 'Region is required', hint: '* required' }),
    ],
    check: ({ name }, { entity }) => path`validate_region/${name.toLowerCase()}/${entity}`,
    taken: 'Region Already Exist',
    dropsTaken: true,
    record: ({ name }, { entity }) => ({ name, entity }),
    afterCancel: BACK,
    report: idOr('savedReg', 'closeregion'),
  }),
  edit: form({
    heading: 'Edit Region',
    fields: [text('name', 'Region', { placeholder: 'Name', required: 'Region is required' })],
    check: ({ name }, { id, entity }) => path`validate_region/${name}/${id}/${entity}`,
    taken: 'Region Already Exist',
    record: ({ name }) => ({ name }),
    afterCancel: BACK,
  }),
  upload: {
    headings: ['Region'],
    address: 'region_upload',
    taken: ' Region already exist  ',
    done: ' Region uploaded successfully  ',
  },
})
