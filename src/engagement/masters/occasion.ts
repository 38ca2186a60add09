import { othersOfSameName, sameName } from '@/masters/groups/organisation-master'
import { column, form, text } from '@/frame/masters/definition'
import { engagementMaster } from './engagement-master'

const fields = [text('name', 'Name*', { placeholder: 'Enter Name', required: 'Field is required' })]

export const occasion = engagementMaster({
  title: 'Occasions',
  one: 'occasion',
  table: 'occasions',
  wrapper: 'occasion',
  code: 'SCN_WALKIN_OCCASION',
  places: {
    landing: { path: '/occasion/landing', name: 'occasion_landing' },
    add: { path: '/occasion/add', name: 'occasion_add' },
    edit: { path: '/occasion/edit/:id', name: 'occasion_edit' },
  },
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
    record: ({ name }, { entity }) => ({ name, entity }),
  }),
})
