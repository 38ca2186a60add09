import { session, type RightName, type ScreenRight, type SessionKey } from './session'

/** Whether the signed-in tenant user has this right for a screen. */
export const screen_auth = (screenCode: string, right: RightName) =>
  hasRight('SCREEN_RIGHT_DATASET', screenCode, right)

/** Whether the platform owner has this right for one of the owner's screens. */
export const common_screen_auth = (screenCode: string, right: RightName) =>
  hasRight('COMMON_SCREEN_RIGHT_DATASET', screenCode, right)

/** Whether a screen belongs to the platform owner: their codes begin with "COMMON_". */
export const isOwnersScreen = (screenCode: string | null) => Boolean(screenCode?.startsWith('COMMON_'))

/** Whether the signed-in user has this right for a screen, be it a tenant's or the platform owner's. */
export const mayOnScreen = (screenCode: string, right: RightName) =>
  isOwnersScreen(screenCode) ? common_screen_auth(screenCode, right) : screen_auth(screenCode, right)

/** Whether the tenant uses a product. */
export const hasProduct = (code: string) => session.text('mirovane_product_list').split(',').includes(code)

/** Users with several roles can have several entries for a screen. One that allows it is enough. */
const hasRight = (stored: SessionKey, screenCode: string, right: RightName) =>
  session.list<ScreenRight>(stored).some((entry) => entry.screen_code === screenCode && Boolean(entry[right]))
