import type { RouteLocation } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { LEVELS } from './levels'

/** Names of the routes, in the order of the levels. */
const NAMES = ['site', 'storage_location', 'stock_point', 'storage_section', 'bin_group', 'bin']

/** Everyone who can see the tree can also change it. */
const access = { page_code: 'SCRN_WAREHOUSE', page_type: 'landing' } as const

export const warehouseScreens: ScreenRoute[] = [
  screen('/warehouse_mstr', 'warehouse_tree', () => import('./WarehouseTree.vue'), access),
  ...LEVELS.map(({ type, path }, depth) =>
    screen(
      path,
      `${NAMES[depth]}_add_edit`,
      () => import('./PlaceForm.vue'),
      access,
      ({ query, fullPath }: RouteLocation) => ({ type, query, key: fullPath }),
    ),
  ),
]
