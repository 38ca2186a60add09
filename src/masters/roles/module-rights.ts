import type { ModuleRight, RightName } from '@/frame/session/session'
import { sameId } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'

export interface ScreenRights extends Record<RightName, boolean> {
  id: number
  screen_code: string
  screen_name: string
  modules_rights_id: number
}

/** What a role may do: the modules in its menu, and its rights on every screen. */
export interface RoleRights {
  modules: ModuleRight[]
  screens: ScreenRights[]
}

export const RIGHT_COLUMNS: { right: RightName; text: string }[] = [
  { right: 'landing', text: 'View' },
  { right: 'add_screen', text: 'Add' },
  { right: 'edit_screen', text: 'Edit' },
  { right: 'delete_screen', text: 'Inactivate' },
]
export const ALL_RIGHTS = RIGHT_COLUMNS.map(({ right }) => right)

/** Screens whose "Edit" only works together with "Edit" of another screen. */
const EDIT_NEEDS: Partial<Record<string, string>> = {
  SCN_TKT_MEETINGS: 'SCN_CHANNEL',
  SCN_VISIT_CUSTOMER: 'SCN_REGION',
}

/** Returns a hint if users still cannot edit on a screen because the right for another one is missing. */
export function missingRight(
  { screen_code, edit_screen }: ScreenRights,
  all: readonly ScreenRights[],
): string {
  const needed = edit_screen && all.find((screen) => screen.screen_code === EDIT_NEEDS[screen_code])
  return needed && !needed.edit_screen ? `"Edit" also needs "Edit" for "${needed.screen_name}"` : ''
}

export type TickState = 'none' | 'some' | 'all'

/** Returns whether none, some or all of these rights are given on the screens. */
export function tickState(screens: readonly ScreenRights[], rights: readonly RightName[]): TickState {
  const given = screens.flatMap((screen) => rights.map((right) => screen[right]))
  if (!given.includes(true)) return 'none'
  return given.includes(false) ? 'some' : 'all'
}

/** Gives or removes rights. Removing "View" removes all others, but "Add" can be given alone. */
export function giveRights(screens: readonly ScreenRights[], rights: readonly RightName[], given: boolean) {
  const changed = !given && rights.includes('landing') ? ALL_RIGHTS : rights
  for (const screen of screens) for (const right of changed) screen[right] = given
}

/** Returns a copy that can be edited. */
export const copyRights = ({ modules, screens }: RoleRights): RoleRights => ({
  modules: modules.map((module) => ({ ...module })),
  screens: screens.map((screen) => ({ ...screen })),
})

export interface ModuleGroup {
  module: ModuleRight
  screens: ScreenRights[]
}

/**
 * Returns every module with its screens. A search keeps the screens whose name contains the text, and all
 * screens of a module whose name does.
 */
export function findModules({ modules, screens }: RoleRights, search: string): ModuleGroup[] {
  const wanted = comparable(search)
  const bears = (name: string) => comparable(name).includes(wanted)
  return modules
    .map((module) => {
      const own = screens.filter(({ modules_rights_id }) => sameId(modules_rights_id, module.id))
      const found = bears(module.module_name) ? own : own.filter(({ screen_name }) => bears(screen_name))
      return { module, screens: found }
    })
    .filter((group) => !wanted || group.screens.length > 0)
}

/** Returns how many switches and ticks differ from the saved ones. */
export function countChanges(stored: RoleRights, edited: RoleRights): number {
  const modules = edited.modules.filter(({ active }, index) => active !== stored.modules[index]?.active)
  const ticks = edited.screens.flatMap((screen, index) =>
    ALL_RIGHTS.filter((right) => screen[right] !== stored.screens[index]?.[right]),
  )
  return modules.length + ticks.length
}

const byId = <Item extends { id: number }>(items: readonly Item[]) =>
  new Map(items.map((item) => [item.id, item]))

/**
 * Returns the latest saved rights with the user's changes, because others may have changed some in the
 * meantime. If both have changed the same switch, they have set it to the same value.
 */
export function withChanges(now: RoleRights, edited: RoleRights, read: RoleRights): RoleRights {
  const mine = { modules: byId(edited.modules), screens: byId(edited.screens) }
  const before = { modules: byId(read.modules), screens: byId(read.screens) }
  return {
    modules: now.modules.map((module) => {
      const active = mine.modules.get(module.id)?.active ?? module.active
      return active === before.modules.get(module.id)?.active ? module : { ...module, active }
    }),
    screens: now.screens.map((screen) => {
      const [own, old] = [mine, before].map(({ screens }) => screens.get(screen.id))
      const changed = ALL_RIGHTS.filter((right) => own && own[right] !== old?.[right])
      return { ...screen, ...Object.fromEntries(changed.map((right) => [right, own![right]])) }
    }),
  }
}

/** Returns the rights as they are sent, without names and codes, which belong to the catalogue. */
export const rightsBody = ({ modules, screens }: RoleRights) => ({
  modules: modules.map(({ id, active }) => ({ id, active })),
  screens: screens.map(({ id, landing, add_screen, edit_screen, delete_screen }) => ({
    id,
    landing,
    add_screen,
    edit_screen,
    delete_screen,
  })),
})
