import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { pagesLost } from './holders'
import { roleScreens } from './screens'

export const role = organisationMaster({
  title: 'Roles',
  one: 'role',
  table: 'roles',
  ...roleScreens,
  columns: [column('Name', 'name')],
  ends: pagesLost,
  isProtected: ({ name }) => String(name).toLowerCase() === 'admin',
  add: form({
    heading: 'Add Role',
    fields: [text('name', 'Role Name', { placeholder: 'Role Name', required: 'Name is required' })],
    record: ({ name }, { entity }) => ({ name, code: '', features: [], entity }),
  }),
  edit: form({
    heading: 'Edit Role',
    fields: [text('name', 'Role Name', { placeholder: 'Role Name' })],
    ready: () => true,
    record: ({ name }, { entity, loaded: { code, features } }) => ({ name, code, features, entity }),
  }),
})
