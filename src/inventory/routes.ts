import type { ScreenRoute } from '@/frame/routing/screen-route'
import { itemListRoutes } from './items/list/screens'
import { itemScreens } from './items/screens'
import { masterScreens } from './masters/routes'
import { taxScreens } from './taxes/routes'
import { warehouseScreens } from './warehouse/routes'

/** Routes to all screens of items, their masters, taxes and warehouses. */
export const routes: ScreenRoute[] = [
  ...itemListRoutes,
  ...itemScreens,
  ...masterScreens,
  ...taxScreens,
  ...warehouseScreens,
]
