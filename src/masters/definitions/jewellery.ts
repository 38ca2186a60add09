/*
 * Describes the jewellery master with one required name field shared by both forms. Neither form
 * has a `check`, so the definition asks for no lookup of taken names.
 */
import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [text('name', 'Jewellery', { placeholder: 'Name', required: 'Jewellery is required' })]

export const jewellery = organisationMaster({
  title: 'Jewellery',
  one: 'jewellery',
  table: 'jewellery',
  ...organisationScreens.jewellery,
  columns: [column('Name', 'name')],
  add: form({ heading: 'Add Jewellery', fields }),
  edit: form({ heading: 'Edit Jewellery', fields }),
})
