import type { ScreenRoute } from '@/frame/screen-route'
import { itemScreens } from './items/screens'
import { masterScreens } from './masters/routes'
import { taxScreens } from './taxes/routes'
import { warehouseScreens } from './warehouse/routes'

/** Every screen of items, their masters, taxes and warehouses. */
export const routes: ScreenRoute[] = [...itemScreens, ...masterScreens, ...taxScreens, ...warehouseScreens]
