/*
 * Declares the org chart screen, with its component behind a dynamic import.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const orgChartRoutes: ScreenRoute[] = [
  screen('/org_chart', 'org_chart', () => import('./Tree.vue'), {
    page_code: 'SCN_ORG_CHART',
    page_type: 'landing',
  }),
]
