/*
 * Describes the target type master, in which a name may have several units of measure. The unit is
 * optional in the forms, and the upload also accepts a row whose unit it can't find.
 */
import { column, form, picks, text } from '@/frame/masters/definition'
import { activeRecords, organisationMaster } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [
  text('name', 'Target Type', { placeholder: 'Name', required: 'Target Type is required' }),
  picks('uom_id', 'Uom', { from: activeRecords('uom') }),
]

/**
 * The upload wraps the unit it finds in a list, because uom_id holds several: id 7 is saved as
 * [7]. An unknown unit doesn't leave the row out; it is saved as [null].
 */
export const targetType = organisationMaster({
  title: 'Target types',
  one: 'target type',
  table: 'target_type',
  ...organisationScreens.targetType,
  columns: [column('Name', 'name'), column('Uom', 'uom_list')],
  inactiveColumns: [column('Name', 'name'), column('uom', 'uom_list')],
  export: { file: 'Target types', columns: [column('Name', 'name'), column('Uom', 'uom_list')] },
  add: form({ heading: 'Add Target Type', fields }),
  edit: form({ heading: 'Edit Target Type', fields }),
  upload: {
    columns: [
      { heading: 'Name', field: 'name', required: true },
      {
        heading: 'Uom',
        field: 'uom_id',
        parent: { table: 'uom', value: (id) => [id], unknown: 'Saved without a unit, because it is unknown' },
      },
    ],
    address: 'target_type_upload',
    takesForm: true,
    taken: ' TargetType is already exist  ',
    done: ' TargetType uploaded successfully  ',
  },
})
