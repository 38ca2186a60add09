import type { Right } from '../engine/call'
import type { Records } from '../engine/records'
import type { Row } from '../engine/table'
import { folded, toBoolean, toIds } from '../engine/values'

export const RIGHTS: Right[] = ['landing', 'add_screen', 'edit_screen', 'delete_screen']

export type ScreenRight = {
  id: number
  screen_code: string
  screen_name: string
  modules_rights_id: number
} & Record<Right, boolean>

export interface ModuleRight {
  id: number
  module_code: string
  module_name: string
  active: boolean
}

/** Returns all modules and screens that tenants can have, with the combined rights of these roles. */
export function rightsOfRoles(records: Records, roles: number[]) {
  const granted = records.all('modules_role_right').filter(({ role_id }) => roles.includes(Number(role_id)))
  const modules = new Set<number>()
  const screens = new Map<number, Set<Right>>()
  for (const role of granted) {
    for (const { id, active } of rows(role.modules)) if (toBoolean(active)) modules.add(id)
    for (const screen of rows(role.screens)) {
      const rights = screens.get(screen.id) ?? new Set()
      for (const right of RIGHTS) if (toBoolean(screen[right])) rights.add(right)
      screens.set(screen.id, rights)
    }
  }
  const tenantScreens = records.where('screen_rights', { active: true }).filter(isTenantScreen)
  return {
    modules: records
      .where('modules_rights', { active: true })
      .filter(({ module_code }) => module_code !== PLATFORM_MODULE)
      .map(
        ({ id, module_code, module_name }) =>
          ({ id, module_code, module_name, active: modules.has(id) }) as ModuleRight,
      ),
    screens: tenantScreens.map((screen) => withFlags(screen, (right) => screens.get(screen.id)?.has(right))),
  }
}

/** The module with the screens of the platform owner. */
export const PLATFORM_MODULE = 'PLATFORM'

/** The type of platform users who may do everything. */
export const OWNERS_TYPE = 'ADMIN'

const isTenantScreen = ({ screen_code }: Row) => !String(screen_code).startsWith('COMMON_')

/** Returns the rights of a new role: read access to all screens that its creator can open. */
export function masterRights(records: Records, isOpen: (screen: string) => boolean = () => true) {
  const { modules, screens } = rightsOfRoles(records, [])
  return {
    modules: modules.map(({ id }) => ({ id, active: true })),
    screens: screens.map(({ id, screen_code }) => ({
      id,
      landing: isOpen(screen_code),
      add_screen: false,
      edit_screen: false,
      delete_screen: false,
    })),
  }
}

/** Returns the rights of a type of platform users for the platform's own screens. */
export function rightsOfType(records: Records, type: unknown): ScreenRight[] {
  if (records.get('usertypes', type)?.active === false) return []
  return records.where('common_rights', { user_types_id: type, active: true }).flatMap((right) => {
    const screen = records.get('screen_rights', right.screen_rights_id)
    return screen ? [withFlags(screen, (name) => toBoolean(right[name]))] : []
  })
}

function withFlags(screen: Row, has: (right: Right) => boolean | undefined): ScreenRight {
  const { id, screen_code, screen_name, modules_rights_id } = screen
  const flags = Object.fromEntries(RIGHTS.map((right) => [right, Boolean(has(right))]))
  return { id, screen_code, screen_name, modules_rights_id, ...flags } as ScreenRight
}

/** Returns the active roles among these. Inactive ones give no rights. */
export const activeRoles = (records: Records, roles: unknown): Row[] =>
  toIds(roles).flatMap((id) => {
    const role = records.get('roles', id)
    return role && role.active !== false ? [role] : []
  })

export const isAdministrator = (records: Records, roles: unknown) =>
  activeRoles(records, roles).some(({ name }) => folded(name) === 'admin')

const rows = (value: unknown) => (Array.isArray(value) ? (value as Row[]) : [])
