/*
 * Declares the route of the score report, whose component is imported on demand.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const scoreRoutes: ScreenRoute[] = [
  screen('/task_score_report', 'task_score_report', () => import('./TaskScoreReport.vue'), {
    page_code: 'SCN_CHCK_REPORTS',
    page_type: 'landing',
  }),
]
