import { useRouter } from 'vue-router'
import { session } from '../session'
import { menu } from './menu'
import { visibleMenu, type MenuItem } from './menu-filter'

/** The menu of the signed-in user. The session record changes only with a reload, so it is worked out once. */
export function useMenu() {
  const router = useRouter()
  const exists = (path: string) => router.resolve(path).name !== 'not_found'
  const items = visibleMenu(
    menu,
    {
      domain: session.text('domain'),
      products: session.text('mirovane_product_list').split(',').filter(Boolean),
      modules: session.list('MODULE_RIGHTS_DATASET'),
      screens: session.list('SCREEN_RIGHT_DATASET'),
      commonScreens: session.list('COMMON_SCREEN_RIGHT_DATASET'),
    },
    exists,
  )
  const groups = items
    .filter((item) => item.children)
    .map((item) => ({ name: item.name, icon: item.icon, links: linksIn(item) }))
  return { items, groups }
}

const linksIn = (item: MenuItem): MenuItem[] => item.children?.flatMap(linksIn) ?? [item]
