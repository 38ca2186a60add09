/*
 * Registers the performance page under the page code that the form report also uses.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const performanceRoutes: ScreenRoute[] = [
  screen('/task_performance_report', 'task_performance_report', () => import('./TaskPerformanceReport.vue'), {
    page_code: 'SCN_CHCK_REPORTS',
    page_type: 'landing',
  }),
]
