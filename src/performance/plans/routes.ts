/*
 * Serves the plan list at `/idp`, importing its component on demand.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const planRoutes: ScreenRoute[] = [
  screen('/idp', 'idp_landing', () => import('./IdpLanding.vue'), {
    page_code: 'SCN_IDP',
    page_type: 'landing',
  }),
]
