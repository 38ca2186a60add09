import { mastersRoutes } from '@/frame/masters/routes'
import type { ScreenRoute } from '@/frame/screen-route'
import { platformScreens } from './masters/screens'

/** Every screen of the platform owner. */
export const routes: ScreenRoute[] = [
  ...mastersRoutes(platformScreens, async () => (await import('./masters/platform-masters')).platformMasters),
]
