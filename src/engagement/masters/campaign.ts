import { form } from '@/frame/masters/definition'
import { describedColumns, describedFields, findDescribed } from './described-master'
import { engagementMaster } from './engagement-master'

const fields = describedFields('Campaign', 'Campaign Description')

export const campaign = engagementMaster({
  title: 'Campaigns',
  one: 'campaign',
  table: 'campaigns',
  code: 'SCN_WALKIN_CAMPAIGN',
  places: {
    landing: { path: '/campaign/landing', name: 'walkin_campaign_landing' },
    add: { path: '/campaign/add', name: 'walkin_campaign_add' },
    edit: { path: '/campaign/edit/:id', name: 'walkin_campaign_edit' },
  },
  columns: describedColumns,
  add: form({
    heading: 'Add Campaign',
    fields,
    buttons: ['Submit', 'Cancel'],
    find: findDescribed('campaigns'),
  }),
  edit: form({ heading: 'Edit Campaign', fields }),
})
