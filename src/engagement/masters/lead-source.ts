/*
 * Defines the list of lead sources with its forms. Both build their own request body, which adds
 * the user and the entity to the typed values.
 */
import { form } from '@/frame/masters/definition'
import { notListed } from '@/kit/lists/not-listed'
import { describedColumns, describedFields, findDescribed } from './described-master'
import { engagementMaster } from './engagement-master'
import { engagementScreens } from './screens'

const fields = describedFields('Lead Source', 'Lead Description')

export const leadSource = engagementMaster({
  title: 'Lead sources',
  one: 'lead source',
  table: 'leadsources',
  wrapper: 'leadsource',
  ...engagementScreens.leadSource,
  instead: () => notListed,
  columns: describedColumns,
  add: form({
    heading: 'Add Lead Source',
    fields,
    buttons: ['Submit', 'Cancel'],
    find: findDescribed('leadsources'),
    // The keys after the spread win over typed values of the same name.
    record: (values, { user, entity }) => ({ ...values, created_by: user, entity }),
  }),
  edit: form({
    heading: 'Edit Lead Source',
    fields,
    // Unlike the body for a new record, this one also contains the id.
    record: (values, { user, entity, id }) => ({ ...values, created_by: user, entity, id }),
  }),
})
