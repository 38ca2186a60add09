import { mastersRoutes } from '@/frame/masters/routes'
import type { ScreenRoute } from '@/frame/screen-route'
import { levelScreens } from './masters/screens'

/** Every screen of items, their masters, taxes and warehouses. */
export const routes: ScreenRoute[] = [
  ...mastersRoutes(levelScreens, async () => (await import('./masters/item-levels')).levelMasters),
]
