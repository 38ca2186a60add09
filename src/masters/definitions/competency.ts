/*
 * Defines the competency master, with a single name field and neither an upload nor a quick-add
 * form here. Both forms build their own request body, so a new field must be added to the record
 * functions as well, or it is not sent.
 */
import { path } from '@/kit/requests/path'
import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

export const competency = organisationMaster({
  title: 'Competencies',
  one: 'competency',
  table: 'competencies',
  activityFallback: true,
  ...organisationScreens.competency,
  columns: [column('Competency', 'name')],
  add: form({
    heading: 'Add Competencies',
    fields: [text('name', 'competencies Name', { placeholder: 'competencies Name' })],
    check: sameName('validate_competencies'),
    taken: 'competencies Already Exist',
    record: ({ name }, { entity, user }) => ({ name, entity, created_by_id: user }),
  }),
  edit: form({
    heading: 'Edit Competencies',
    fields: [text('name', 'Competencies Name', { placeholder: 'Competencies Name' })],
    // Guards the check below: a name of spaces would trim to nothing and leave its part of the
    // address empty.
    ready: ({ name }) => name.trim() !== '',
    // Trimmed for the comparison only; the record below sends the name as typed.
    check: ({ name }, { id, entity }) => path`validate_competencies_edit/${name.trim()}/${entity}/${id}`,
    taken: 'Competencies Already Exist',
    dropsTaken: true,
    record: ({ name }, { user }) => ({ name, updated_by_id: user }),
  }),
})
