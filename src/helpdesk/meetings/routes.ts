/*
 * Registers the meetings page as one landing screen whose component is imported on demand.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const meetingRoutes: ScreenRoute[] = [
  screen('/meetings', 'meetings_page', () => import('./MeetingsPage.vue'), {
    page_code: 'SCN_TKT_MEETINGS',
    page_type: 'landing',
  }),
]
