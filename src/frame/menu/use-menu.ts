import { useRouter } from 'vue-router'
import { session } from '../session/session'
import { menu } from './menu'
import { visibleMenu, withModules, type MenuItem, type MenuRights } from './menu-filter'

/**
 * Returns the menu of the signed-in user. It is built once, because the session only changes with a reload.
 */
export function useMenu(): MenuItem[] {
  const screens = useRouter()
    .getRoutes()
    .filter((route) => !route.redirect)
  const existing = new Set(screens.map((route) => route.path))
  const rights: MenuRights = {
    domain: session.text('domain'),
    products: session.text('mirovane_product_list').split(',').filter(Boolean),
    modules: session.list('MODULE_RIGHTS_DATASET'),
    screens: session.list('SCREEN_RIGHT_DATASET'),
    commonScreens: session.list('COMMON_SCREEN_RIGHT_DATASET'),
  }
  return visibleMenu(withModules(menu, rights), rights, (path) => existing.has(path))
}
