/*
 * Describes the segment master with separate name fields for adding and editing, whose
 * placeholders differ. Only the edit form looks for another segment of the same name.
 */
import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster, othersOfSameName } from '@/frame/masters/groups/organisation-master'
import { notListed } from '@/kit/lists/not-listed'
import { organisationScreens } from './screens'

export const segment = organisationMaster({
  title: 'Segments',
  one: 'segment',
  table: 'segment',
  ...organisationScreens.segment,
  // Wrapped in a function, so `notListed` is read when this is called and not while the module
  // loads.
  instead: () => notListed,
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
