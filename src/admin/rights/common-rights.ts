/*
 * Reads and writes what a type of common user may do on the platform owner's screens. Reading
 * joins three lists into one table of screens with plain true or false flags. Writing compares the
 * edited table with the one read before and sends one request for each changed screen. The caller
 * therefore has to keep the stored table unchanged while the user edits a copy.
 */
import { $papi } from '@/frame/requests/http'
import { isOwnersScreen } from '@/frame/session/rights'
import { notSaved } from '@/kit/requests/partly-saved'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { sameId, type Id } from '@/kit/values/ids'
import { ALL_RIGHTS, type RoleRights, type ScreenRights } from '@/masters/roles/module-rights'
import { isOn } from '@/kit/values/switches'

/** What a type of common user may do on one screen. */
type CommonRight = Partial<ScreenRights> & { id: Id; user_types_id: Id; screen_rights_id: Id }

/**
 * The request returns the rights of all user types, so those of one type are picked out here.
 */
const rightsOf = async (userType: Id) =>
  listOf<CommonRight>(await $papi.get('common_rights?active=true')).filter(({ user_types_id }) =>
    sameId(user_types_id, userType),
  )

/**
 * A screen without a record gets false for every right. `isOn` also turns switches that arrive in
 * other forms into booleans, so that flags can be compared with `!==`.
 */
const flagsOf = (right: Partial<ScreenRights> = {}) =>
  Object.fromEntries(ALL_RIGHTS.map((name) => [name, isOn(right[name])])) as Pick<
    ScreenRights,
    (typeof ALL_RIGHTS)[number]
  >

/** Loads the platform owner's screens with what this type of user may do there. */
export async function readCommonRights(userType: Id): Promise<RoleRights> {
  const [modules, screens, rights] = await Promise.all([
    $papi.get('modules_rights?active=true'),
    $papi.get('screen_rights?active=true'),
    rightsOf(userType),
  ])
  const own = listOf<ScreenRights>(screens)
    .filter(({ screen_code }) => isOwnersScreen(screen_code))
    .map((screen) => ({
      ...screen,
      ...flagsOf(rights.find(({ screen_rights_id }) => sameId(screen_rights_id, screen.id))),
    }))
  // Modules without any of the owner's screens are left out.
  return {
    modules: listOf<RoleRights['modules'][number]>(modules).filter(({ id }) =>
      own.some(({ modules_rights_id }) => sameId(modules_rights_id, id)),
    ),
    screens: own,
  }
}

/** Saves the screens whose rights have changed. Loads the saved rights first, to avoid duplicate records. */
export async function writeCommonRights(userType: Id, edited: RoleRights, stored: RoleRights) {
  // Screens are compared by position, so both tables must list them in the same order. A screen
  // with no counterpart in `stored` counts as changed.
  const changed = edited.screens.filter((screen, place) =>
    ALL_RIGHTS.some((right) => screen[right] !== stored.screens[place]?.[right]),
  )
  // An earlier attempt may have added records that the page does not know. Reading again makes
  // those an update instead of a second record.
  const rights = await rightsOf(userType)
  const { failed } = await sendAll(changed, (screen) => {
    const known = rights.find(({ screen_rights_id }) => sameId(screen_rights_id, screen.id))
    const common_rights = { user_types_id: userType, screen_rights_id: screen.id, ...flagsOf(screen) }
    return known
      ? $papi.put(path`common_rights/${known.id}`, { common_rights })
      : $papi.post('common_rights', { common_rights })
  })
  // The other screens stay saved. The error names just those that failed.
  if (failed.length) throw notSaved(failed, ({ screen_name }) => screen_name)
}
