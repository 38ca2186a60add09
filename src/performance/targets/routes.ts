/*
 * Registers the landing page of the targets, with its component behind a dynamic import.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const targetRoutes: ScreenRoute[] = [
  screen('/set_target_ViewLanding', 'set_target_landing', () => import('./SetTargetLanding.vue'), {
    page_code: 'SCN_PMS_SET_TARGET',
    page_type: 'landing',
  }),
]
