import { isOn } from '@/kit/values/switches'
import { openingRights, relatedScreens } from './related-screens'
import { session, type RightName, type ScreenRight } from './session'

/**
 * Returns the user's entries for a screen, of which those with several roles can have several. If there are
 * none, the server may not know the code, and those for related screens apply.
 */
export function entriesOf(screenCode: string, screens: readonly ScreenRight[]): ScreenRight[] {
  const own = screens.filter(({ screen_code }) => screen_code === screenCode)
  if (own.length) return own
  const related = relatedScreens[screenCode] ?? []
  const opening = openingRights[screenCode] ?? 'landing'
  return screens
    .filter(({ screen_code }) => related.includes(screen_code))
    .map((entry) => ({ ...entry, landing: entry[opening] }))
}

/** Whether these entries give a right for a screen. One that allows it is enough. */
export const hasRight = (screens: readonly ScreenRight[], screenCode: string, right: RightName) =>
  entriesOf(screenCode, screens).some((entry) => isOn(entry[right]))

/** Whether the signed-in tenant user has this right for a screen. */
export const screen_auth = (screenCode: string, right: RightName) =>
  hasRight(session.list('SCREEN_RIGHT_DATASET'), screenCode, right)

/** Whether the signed-in platform user has this right for one of the platform owner's screens. */
export const common_screen_auth = (screenCode: string, right: RightName) =>
  hasRight(session.list('COMMON_SCREEN_RIGHT_DATASET'), screenCode, right)

/** Whether a screen belongs to the platform owner: their codes begin with "COMMON_". */
export const isOwnersScreen = (screenCode: string | null) => Boolean(screenCode?.startsWith('COMMON_'))

/** Whether the signed-in user has this right for a screen, be it a tenant's or the platform owner's. */
export const mayOnScreen = (screenCode: string, right: RightName) =>
  isOwnersScreen(screenCode) ? common_screen_auth(screenCode, right) : screen_auth(screenCode, right)

/** Whether the tenant uses a product. */
export const hasProduct = (code: string) => session.text('mirovane_product_list').split(',').includes(code)
