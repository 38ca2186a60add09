import { mastersRoutes } from '@/frame/masters/routes'
import { screen, type ScreenRoute } from '@/frame/screen-route'
import { platformScreens } from './masters/screens'

const owner = { iscommontoshow: true } as const

/** Every screen of the platform owner. */
export const routes: ScreenRoute[] = [
  screen('/client', 'client', () => import('./tenants/TenantLanding.vue'), owner),
  ...mastersRoutes(platformScreens, async () => (await import('./masters/platform-masters')).platformMasters),
]
