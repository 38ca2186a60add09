/*
 * Builds four lists of names from one function, which differ in their type, title and screens. The
 * type runs through the whole definition: it selects the rows to list, goes into the saved record
 * and labels the forms.
 */
import { $papi } from '@/frame/requests/http'
import { column, text, type MasterDefinition } from '@/frame/masters/definition'
import type { MasterScreens } from '@/frame/masters/master-screens'
import { path } from '@/kit/requests/path'
import { platformForm, platformMaster } from './platform-master'
import { platformScreens } from './screens'

/**
 * Defines a list of names that are used in role and skill templates. One table holds all these lists,
 * separated by `type`.
 */
function typedNames(type: string, title: string, screens: MasterScreens): MasterDefinition {
  const entered = {
    fields: [text('name', type, { required: `${type} is required` })],
    // The form only asks for the name. The type has to be added here, because it is all that tells
    // the lists in the shared table apart.
    record: ({ name }: { name: string }) => ({ type, name }),
  }
  return platformMaster({
    title,
    one: type.toLowerCase(),
    table: 'admin_masters',
    listedOnly: true,
    client: $papi,
    ...screens,
    // For active designations this asks for `admin_masters?active=true&type=Designation`.
    list: (active) => path`admin_masters?active=${active}&type=${type}`,
    columns: [column('Name', 'name')],
    add: platformForm({ ...entered, heading: `Add ${type}` }),
    edit: platformForm({ ...entered, heading: `Edit ${type}` }),
  })
}

/**
 * The first argument is saved with the records as well as shown, so rewording it would cut the
 * list off from its existing rows.
 */
export const designation = typedNames('Designation', 'Designations', platformScreens.designation)
export const department = typedNames('Department', 'Departments', platformScreens.department)
export const businessFunction = typedNames('Function', 'Functions', platformScreens.businessFunction)
export const skillsGroup = typedNames('Skills Group', 'Skills groups', platformScreens.skillsGroup)
