/*
 * Defines the lists of modules and screens, which are edited on one page and on which the rights
 * are built. Both follow the same pattern: a set of fields with a unique code, shared by the forms
 * for adding and editing, and a master that uses them. A screen belongs to a module through
 * `modules_rights_id`.
 */
import { pageClient } from '@/frame/requests/http'
import { column, pick, text } from '@/frame/masters/definition'
import { notListed } from '@/kit/lists/not-listed'
import { platformForm, platformMaster, unique } from '../masters/platform-master'
import { catalogueScreens } from './screens'

/**
 * Both lists send their requests through the client of the page `/modules`, whichever form is
 * open.
 */
const client = pageClient('/modules')

const moduleFields = {
  fields: [
    text('module_code', 'Module Code', { placeholder: 'MOD_CHCK', required: 'Module Code is required' }),
    text('module_name', 'Module Name', { required: 'Module Name is required' }),
  ],
  ...unique('modules_rights', { field: 'module_code' }),
  taken: 'Module Code already exists!',
}

/**
 * Both lists give this same warning, whatever the record is.
 */
const ends = async () => 'All organisations that use it will lose it.'

/** The modules. Menus refer to them by code. */
const modules = platformMaster({
  title: 'Modules',
  one: 'module',
  table: 'modules_rights',
  client,
  ...catalogueScreens.modules,
  ends,
  // Modules and screens pass the same `notListed` here, so a change to it affects both lists.
  instead: () => notListed,
  columns: [column('Module Code', 'module_code'), column('Module Name', 'module_name')],
  naming: 'module_name',
  add: platformForm({ ...moduleFields, heading: 'Add Module' }),
  edit: platformForm({ ...moduleFields, heading: 'Edit Module' }),
})

/**
 * The module is saved as an id in `modules_rights_id`, while the list shows its `module_name`.
 */
const screenFields = {
  fields: [
    text('screen_code', 'Screen Code', { placeholder: 'SCN_BRANCH', required: 'Screen Code is required' }),
    text('screen_name', 'Screen Name', { required: 'Screen Name is required' }),
    pick('modules_rights_id', 'Module', {
      // Only active modules are offered, so a screen cannot be newly assigned to an inactive one.
      from: () => 'modules_rights?active=true',
      shows: 'module_name',
      required: 'Module is required',
    }),
  ],
  ...unique('screen_rights', { field: 'screen_code' }),
  taken: 'Screen Code already exists!',
}

/** The screens. A user's rights are looked up by their codes. */
const screens = platformMaster({
  title: 'Screens',
  one: 'screen',
  table: 'screen_rights',
  client,
  ...catalogueScreens.screens,
  ends,
  instead: () => notListed,
  columns: [
    column('Screen Code', 'screen_code'),
    column('Screen Name', 'screen_name'),
    column('Module', 'module_name'),
  ],
  naming: 'screen_name',
  add: platformForm({ ...screenFields, heading: 'Add Screen' }),
  edit: platformForm({ ...screenFields, heading: 'Edit Screen' }),
})

/** The lists that all rights of tenants and common users refer to. */
export const catalogue = { modules, screens }
