/*
 * Describes the master of business functions with one name field for both forms. Each form builds
 * its own record, so that the user who adds or changes a function is sent along.
 */
import { path } from '@/kit/requests/path'
import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster, sameName } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const fields = [text('name', 'Function Name', { placeholder: 'Function Name' })]

export const businessFunction = organisationMaster({
  title: 'Functions',
  one: 'function',
  table: 'functions',
  wrapper: 'function',
  activityFallback: true,
  ...organisationScreens.businessFunction,
  columns: [column('Function', 'name')],
  add: form({
    heading: 'Add Function',
    fields,
    check: sameName('validate_function'),
    taken: 'Function Already Exist',
    record: ({ name }, { entity, user }) => ({ name, entity, created_by_id: user }),
  }),
  edit: form({
    heading: 'Edit Function',
    fields,
    // The name goes as typed, then the entity, then the id: Audit with id 4 in entity 1 gives
    // `validate_function_edit/Audit/1/4`.
    check: ({ name }, { id, entity }) => path`validate_function_edit/${name}/${entity}/${id}`,
    taken: 'Function Already Exist',
    dropsTaken: true,
    // An update names who changed it and leaves the entity out, which only the add form sends.
    record: ({ name }, { user }) => ({ name, updated_by_id: user }),
  }),
})
