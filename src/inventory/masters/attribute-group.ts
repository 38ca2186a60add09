/*
 * Defines the master for groups of attributes, with a list of two columns and forms for adding and
 * editing that share the same fields.
 */
import { column, form, picks, text } from '@/frame/masters/definition'
import { hasLetters, inventoryMaster, recordsNamed, REQUIRED } from './inventory-master'
import { attributeGroupScreens } from './screens'

/** Attributes of items and lifts are in groups. A lift uses the groups for its drive type. */
const fields = [
  text('name', 'Group Name', { hint: '* required', required: REQUIRED, rule: hasLetters }),
  text('description', 'Description'),
  picks('drive_type', 'Drive Types', {
    from: () => 'drive_type_mstr?active=true',
    shows: 'dtype',
    wide: true,
  }),
]

/**
 * The texts in `changed` replace the defaults, since `inventoryMaster` spreads these settings
 * last.
 */
export const attributeGroup = inventoryMaster({
  title: 'Attribute Lookup Group',
  one: 'attribute group',
  table: 'attribute_lookup_group',
  ...attributeGroupScreens,
  columns: [column('Group Name', 'name'), column('Description', 'description')],
  changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'popup' },
  add: form({
    heading: 'Add Attribute Lookup Group',
    fields,
    // Compares the names exactly and looks at active groups only.
    find: (sent) => recordsNamed('attribute_lookup_group', sent),
    // Only a new group gets `created_by`. Editing sends the fields alone.
    record: (values, { user }) => ({ ...values, created_by: user }),
  }),
  edit: form({ heading: 'Edit Attribute Lookup Group', fields, record: (values) => values }),
})
