/*
 * Defines the list of campaigns and its two forms, which share their fields. The add form also has
 * a lookup for active campaigns with the name and description that were sent, as names need not be
 * unique.
 */
import { form } from '@/frame/masters/definition'
import { describedColumns, describedFields, findDescribed } from './described-master'
import { engagementMaster } from './engagement-master'
import { engagementScreens } from './screens'

const fields = describedFields('Campaign', 'Campaign Description')

export const campaign = engagementMaster({
  title: 'Campaigns',
  one: 'campaign',
  table: 'campaigns',
  ...engagementScreens.campaign,
  columns: describedColumns,
  add: form({
    heading: 'Add Campaign',
    fields,
    buttons: ['Submit', 'Cancel'],
    find: findDescribed('campaigns'),
  }),
  edit: form({ heading: 'Edit Campaign', fields }),
})
