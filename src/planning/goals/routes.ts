/*
 * Declares the two business plan screens, whose components sit behind dynamic imports, so
 * importing this list does not load them.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const goalRoutes: ScreenRoute[] = [
  screen('/business_plan', 'business_plan_landing', () => import('./BusinessPlanLanding.vue'), {
    page_code: 'SCN_PLANNING',
    page_type: 'landing',
  }),
  screen('/business_report', 'business_plan_report', () => import('./BusinessPlanReport.vue'), {
    page_code: 'SCN_BUSINESS_REPORT',
    page_type: 'landing',
  }),
]
