/*
 * Maps two paths to landing screens that share one page code. Each page component is loaded only
 * when its import function is called.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const caseRoutes: ScreenRoute[] = [
  screen('/case_instances', 'case_instances_page', () => import('./CaseInstancesPage.vue'), {
    page_code: 'SCN_CHCK_CASE_BASED',
    page_type: 'landing',
  }),
  screen(
    '/case_instances_by_day',
    'day_numbered_case_page',
    () => import('./day-numbers/DayNumberedCasePage.vue'),
    { page_code: 'SCN_CHCK_CASE_BASED', page_type: 'landing' },
  ),
]
