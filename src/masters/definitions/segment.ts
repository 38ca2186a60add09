import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster, organisationPlaces, othersOfSameName } from '../groups/organisation-master'

export const segment = organisationMaster({
  title: 'Segments',
  one: 'segment',
  table: 'segment',
  code: 'SCN_SEGMENT',
  places: organisationPlaces('segment', { forms: 'segment_mstr' }),
  columns: [column('Segment', 'name')],
  add: form({
    heading: 'Add Segment',
    fields: [text('name', 'Segment', { placeholder: 'Name', required: 'Segment is required' })],
  }),
  edit: form({
    heading: 'Edit Segment',
    fields: [text('name', 'Segment', { placeholder: 'Segment', required: 'Segment is required' })],
    check: othersOfSameName('validate_segment'),
    taken: 'Segment Already Exist',
    stepsBack: 'after cancelling',
  }),
})
