/*
 * Joins the standard routes of a master with two pages made for roles: their own list and the page
 * for module rights.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { roleScreens } from './screens'

const { code, places } = roleScreens
/**
 * The list is split off because it has its own component; the remaining places go to the generic
 * master routes.
 */
const { landing, ...forms } = places

export const roleRoutes: ScreenRoute[] = [
  screen(landing.path, landing.name, () => import('./RoleLanding.vue'), {
    page_code: code,
    page_type: 'landing',
  }),
  ...masterRoutes({ code, places: forms }, async () => (await import('./role')).role),
  screen(
    '/role/module_rights/:id',
    'role_module_rights',
    () => import('./RoleModuleRights.vue'),
    { page_code: code, page_type: 'edit_screen' },
    true,
  ),
]
