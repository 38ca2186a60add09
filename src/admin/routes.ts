/*
 * Joins the routes of the platform owner's pages, lists, rights and library into one array. Paths
 * and codes are imported directly, while pages and list definitions load on demand, which keeps
 * them out of the first download.
 */
import { mastersRoutes } from '@/frame/masters/routes'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { libraryRoutes } from './library/routes'
import { platformScreens } from './masters/screens'
import { rightsRoutes } from './rights/routes'

const owner = { iscommontoshow: true } as const

/** All screens of the platform owner. */
export const routes: ScreenRoute[] = [
  screen('/client', 'client', () => import('./tenants/TenantLanding.vue'), owner),
  screen('/partner', 'partner', () => import('./partners/PartnerLanding.vue'), owner),
  ...rightsRoutes,
  screen('/image', 'image', () => import('./images/ImageLibrary.vue'), owner),
  ...mastersRoutes(platformScreens, async () => (await import('./masters/platform-masters')).platformMasters),
  ...libraryRoutes,
]
