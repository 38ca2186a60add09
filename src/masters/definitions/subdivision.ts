/*
 * Describes the sub-division master, whose two forms share their fields and whose sheet upload
 * finds the parent division by name. It declares no name check of its own and has no quick-add
 * form.
 */
import { column, form, pick, text } from '@/frame/masters/definition'
import { activeRecords, organisationMaster } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

/**
 * Serves both forms, so a rule changed here applies to adding and editing alike. The upload has
 * its own column rules, which mark the name as required but not the division.
 */
const fields = [
  pick('division_id', 'Division', { from: activeRecords('division'), required: 'Division is required' }),
  text('name', 'Subdivision', { placeholder: 'Name', required: 'Subdivision is required' }),
]

export const subdivision = organisationMaster({
  title: 'Sub-divisions',
  one: 'sub-division',
  table: 'subdivision',
  ...organisationScreens.subdivision,
  columns: [column('Name', 'name'), column('Division', 'division_name')],
  inactiveColumns: [column('Name', 'name'), column('division', 'division_name')],
  add: form({ heading: 'Add Subdivision', fields }),
  edit: form({ heading: 'Edit Subdivision', fields }),
  upload: {
    columns: [
      { heading: 'Name', field: 'name', required: true },
      {
        heading: 'Division',
        field: 'division_id',
        parent: { table: 'division', missing: 'Division not available' },
      },
    ],
    address: 'subdivision_upload',
    takesForm: true,
    taken: ' SubDivision is already exist  ',
    done: ' SubDivision uploaded successfully  ',
  },
})
