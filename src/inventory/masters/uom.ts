import { quickAddForm } from '@/frame/masters/quick-add'
import { organisationScreens } from '@/masters/definitions/screens'
import { descriptionField, levelMaster, nameField } from './inventory-master'

/** Units of measure, added from the form of an item. Their list is among the masters of the organisation. */
const uom = levelMaster({
  title: 'Units of measure',
  record: 'UOM',
  table: 'uom',
  tag: 'UOM',
  code: 'SCRN_UOM',
  places: organisationScreens.uom.places,
  columns: [],
  fields: [nameField('Name'), descriptionField],
  sends: ({ name }) => ({ name: String(name).toUpperCase(), code: '' }),
})

export const UOMAddEdit = quickAddForm(uom)
