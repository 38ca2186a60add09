/*
 * Declares the scorecard screen as a landing page, with its component passed as an import
 * function.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const scorecardRoutes: ScreenRoute[] = [
  screen('/employee_scored', 'employee_scored_page', () => import('./EmployeeScoredPage.vue'), {
    page_code: 'SCN_PMS_MY_PERFORMANCE',
    page_type: 'landing',
    isnoadmintoshow: true,
  }),
]
