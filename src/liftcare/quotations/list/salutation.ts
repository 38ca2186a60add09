/*
 * Defines a small form that adds a salutation to the table `global_mstr`, and exports it as a
 * quick-add form for use beside a pick list.
 */
import { form, recordOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { liftMaster } from '@/masters/groups/lift-master'

const salutation = liftMaster({
  title: 'Salutation',
  one: 'salutation',
  table: 'global_mstr',
  code: '',
  columns: [],
  add: form({
    heading: 'Add Salutation',
    fields: [text('name', 'Salutation', { required: 'Salutation is required' })],
    // The name is trimmed before it is stored: " Sir " becomes "Sir".
    record: ({ name }, { entity, user }) => ({
      ...{ active: true, transaction_type: 'Salutation', name: name.trim() },
      ...{ entity_id: entity, created_by: user },
    }),
    report: recordOr('addItem', 'formClose'),
  }),
})

/** Adds a salutation beside the pick list of a printed document. */
export const SalutationAdd = quickAddForm(salutation)
