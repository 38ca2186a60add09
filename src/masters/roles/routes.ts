import { screen, type ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { role } from './role'

const { landing } = role.places

export const roleRoutes: ScreenRoute[] = [
  screen(landing.path, landing.name, () => import('./RoleLanding.vue'), {
    page_code: role.code,
    page_type: 'landing',
  }),
  ...masterRoutes(role).filter(({ name }) => name !== landing.name),
  screen(
    '/role/module_rights/:id',
    'role_module_rights',
    () => import('./RoleModuleRights.vue'),
    { page_code: role.code, page_type: 'edit_screen' },
    true,
  ),
]
