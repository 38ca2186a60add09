import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster, organisationPlaces } from '../groups/organisation-master'

const fields = [text('name', 'Jewellery', { placeholder: 'Name', required: 'Jewellery is required' })]

export const jewellery = organisationMaster({
  title: 'Jewellery',
  one: 'jewellery',
  table: 'jewellery',
  code: 'SCN_JEWELLERY',
  places: organisationPlaces('jewellery'),
  columns: [column('Name', 'name')],
  add: form({ heading: 'Add Jewellery', fields }),
  edit: form({ heading: 'Edit Jewellery', fields }),
})
