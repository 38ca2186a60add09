/*
 * Builds quick-add forms for options that share one table, in which transaction_type tells the
 * kinds apart.
 */
import { form, recordOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { liftMaster } from '@/frame/masters/groups/lift-master'

/** Returns the form that adds an option next to the field that needs it. Accepts existing names. */
const addOf = (name: string) =>
  quickAddForm(
    liftMaster({
      title: name,
      one: name === name.toUpperCase() ? name : name.toLowerCase(),
      table: 'global_mstr',
      code: '',
      columns: [],
      add: form({
        heading: `Add ${name}`,
        fields: [text('name', name, { required: `${name} is required` })],
        // Typing " Mr " under Salutation sends the name "Mr" with transaction_type "Salutation".
        // The heading and the stored type come from the same text, so rewording one changes the
        // other.
        record: (entry, { entity, user }) => ({
          active: true,
          transaction_type: name,
          name: entry.name.trim(),
          entity_id: entity,
          created_by: user,
        }),
        report: recordOr('addItem', 'formClose'),
      }),
    }),
  )

export const SalutationAdd = addOf('Salutation')
/**
 * "HSN" equals its own upper case and stays as it is, whereas "Salutation" becomes "salutation" in
 * `one`.
 */
export const HsnAdd = addOf('HSN')
