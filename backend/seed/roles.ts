/*
 * Gives a tenant its four roles and returns their ids, keyed for whoever assigns them to users.
 * Each role becomes a row in roles and then one in modules_role_right, which carries its id and
 * lists the modules and screens it opens. Features and modules are read once at the start, so they
 * must exist before this runs.
 */
import type { Records } from '../engine/records'
import { PLATFORM_MODULE, RIGHTS } from '../session/rights'

/** Modules that a technician and a plain user work in. */
const TECHNICIAN = ['MOD_FMS', 'MOD_CHCK', 'MOD_TKT']
const USER = ['MOD_CHCK', 'MOD_TKT', 'MOD_PMS', 'MOD_ENGAGEMENT']

/** The roles of a tenant: everything, everything but switching off, and two that only read and add. */
export function seedRoles(records: Records) {
  const features = records.all('features').map(({ id }) => id)
  // Roles that open 'all' start from this list too, so the platform's own module does not reach
  // them.
  const modules = records.all('modules_rights').filter(({ module_code }) => module_code !== PLATFORM_MODULE)

  const role = (name: string, open: string[] | 'all', rights: readonly string[]) => {
    const { id } = records.insert('roles', {
      name,
      code: '',
      features: name === 'Admin' ? features : [],
      entity_id: null,
    })
    const granted = modules.filter(({ module_code }) => open === 'all' || open.includes(String(module_code)))
    // Each right in RIGHTS is written out per screen, so one that the role lacks is stored as
    // false rather than left out.
    records.insert('modules_role_right', {
      role_id: id,
      entity_id: null,
      modules: granted.map((module) => ({ id: module.id, active: true })),
      screens: granted.flatMap((module) =>
        records.where('screen_rights', { modules_rights_id: module.id }).map((screen) => ({
          id: screen.id,
          ...Object.fromEntries(RIGHTS.map((right) => [right, rights.includes(right)])),
        })),
      ),
    })
    return id
  }
  return {
    admin: role('Admin', 'all', RIGHTS),
    manager: role('Manager', 'all', ['landing', 'add_screen', 'edit_screen']),
    user: role('User', USER, ['landing', 'add_screen']),
    technician: role('Technician', TECHNICIAN, ['landing', 'add_screen']),
  }
}
