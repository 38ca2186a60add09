import { session, type RightName, type ScreenRight, type SessionKey } from './session'

/** Whether the signed-in tenant user may do this on that screen. */
export const screen_auth = (screenCode: string, right: RightName) =>
  hasRight('SCREEN_RIGHT_DATASET', screenCode, right)

/** The same for the platform owner and the owner's own screens. */
export const common_screen_auth = (screenCode: string, right: RightName) =>
  hasRight('COMMON_SCREEN_RIGHT_DATASET', screenCode, right)

/** The codes of the owner's screens begin alike. */
export const isOwnersScreen = (screenCode: string | null) => Boolean(screenCode?.startsWith('COMMON_'))

/** Whether the signed-in user may do this on a screen, whoever's it is. */
export const mayOnScreen = (screenCode: string, right: RightName) =>
  isOwnersScreen(screenCode) ? common_screen_auth(screenCode, right) : screen_auth(screenCode, right)

/** Whether the tenant uses a product. */
export const hasProduct = (code: string) => session.text('mirovane_product_list').split(',').includes(code)

/** A user with several roles can have several rights for one screen; one that allows it is enough. */
const hasRight = (stored: SessionKey, screenCode: string, right: RightName) =>
  session.list<ScreenRight>(stored).some((entry) => entry.screen_code === screenCode && Boolean(entry[right]))
