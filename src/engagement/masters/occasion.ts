/*
 * Defines the list of occasions, whose names must be unique. The add form checks the name against
 * all records, the edit form only against the others. The list request names just the entity, so
 * active and inactive occasions can arrive together.
 */
import { path } from '@/kit/requests/path'
import { othersOfSameName, sameName } from '@/frame/masters/groups/organisation-master'
import { column, form, text } from '@/frame/masters/definition'
import { engagementMaster } from './engagement-master'
import { engagementScreens } from './screens'

const fields = [text('name', 'Name*', { placeholder: 'Enter Name', required: 'Field is required' })]

export const occasion = engagementMaster({
  title: 'Occasions',
  one: 'occasion',
  table: 'occasions',
  wrapper: 'occasion',
  // The server may not be able to filter them.
  list: (_, { entity }) => path`occasions?entity_id=${entity}`,
  ...engagementScreens.occasion,
  columns: [column('Name', 'name')],
  add: form({
    heading: 'Add Occasion',
    fields,
    buttons: ['ADD', 'Cancel'],
    check: sameName('validate_occasions'),
    taken: 'Occasion Already Exist',
  }),
  edit: form({
    heading: 'Edit Occasion',
    fields,
    check: othersOfSameName('validate_occasions'),
    taken: 'Occasion Already Exist',
    dropsTaken: true,
    // Sends only the name and the entity, whatever else the values contain.
    record: ({ name }, { entity }) => ({ name, entity }),
  }),
})
