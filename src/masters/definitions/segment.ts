import { BACK, column, form, text } from '../engine/definition'
import { changedName, nameInEntity, organisationMaster, organisationPlaces } from './organisation-master'

export const segment = organisationMaster({
  title: 'Segments',
  one: 'segment',
  table: 'segment',
  code: 'SCN_SEGMENT',
  places: organisationPlaces('segment', 'segment_mstr'),
  columns: [column('Segment', 'name')],
  add: form({
    heading: 'Add Segment',
    fields: [text('name', 'Segment', { placeholder: 'Name', required: 'Segment is required' })],
    record: nameInEntity,
  }),
  edit: form({
    heading: 'Edit Segment',
    fields: [text('name', 'Segment', { placeholder: 'Segment', required: 'Segment is required' })],
    check: changedName('validate_segment'),
    taken: 'Segment Already Exist',
    record: (values) => values,
    afterCancel: BACK,
  }),
})
