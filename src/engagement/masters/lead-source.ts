import { form } from '@/frame/masters/definition'
import { describedColumns, describedFields, findDescribed } from './described-master'
import { engagementMaster } from './engagement-master'

const fields = describedFields('Lead Source', 'Lead Description')

export const leadSource = engagementMaster({
  title: 'Lead sources',
  one: 'lead source',
  table: 'leadsources',
  wrapper: 'leadsource',
  code: 'SCN_LEADS',
  places: {
    landing: { path: '/lead_source/landing', name: 'leadsource_landing' },
    add: { path: '/lead_source/add', name: 'leadsource_add' },
    edit: { path: '/lead_source/edit/:id', name: 'leadsource_edit' },
  },
  columns: describedColumns,
  add: form({
    heading: 'Add Lead Source',
    fields,
    buttons: ['Submit', 'Cancel'],
    find: findDescribed('leadsources'),
    record: (values, { user, entity }) => ({ ...values, created_by: user, entity }),
  }),
  edit: form({
    heading: 'Edit Lead Source',
    fields,
    record: (values, { user, entity, id }) => ({ ...values, created_by: user, entity, id }),
  }),
})
