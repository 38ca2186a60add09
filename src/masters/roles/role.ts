/*
 * Defines the master for roles: its list, its add and edit forms, and the protection of the role
 * Admin. The screen code and places are spread in from a module shared with the routes.
 */
import { column, form, text } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { sameText } from '@/kit/values/same-text'
import { pagesLost } from './holders'
import { roleScreens } from './screens'

/** A role with this name gives its users all rights, and could never be changed or inactivated. */
const isAdmin = (name: unknown) => sameText(name, 'admin')
/**
 * Both forms use this check, so a role can neither be created as Admin nor renamed to it. Null
 * means that nothing stands in the way.
 */
const lacks = ({ name }: { name: string }) => (isAdmin(name) ? 'There is already a role named Admin.' : null)
const help = {
  placeholder: 'Role Name',
  hint: 'Set its rights with "Module Rights" in the list',
  persistentHint: true,
}

export const role = organisationMaster({
  title: 'Roles',
  one: 'role',
  table: 'roles',
  activityFallback: true,
  ...roleScreens,
  columns: [column('Name', 'name')],
  ends: pagesLost,
  isProtected: ({ name }) => isAdmin(name),
  add: form({
    heading: 'Add Role',
    fields: [text('name', 'Role Name', { ...help, required: 'Name is required' })],
    lacks,
    record: ({ name }, { entity }) => ({ name, code: '', features: [], entity }),
  }),
  edit: form({
    heading: 'Edit Role',
    fields: [text('name', 'Role Name', help)],
    ready: () => true,
    lacks,
    // The form shows only the name. The code and features are carried over from the loaded role,
    // so that the saved record still contains them.
    record: ({ name }, { entity, loaded: { code, features } }) => ({ name, code, features, entity }),
  }),
})
