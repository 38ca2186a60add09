/*
 * Registers the weightage landing screen, whose component is imported only when its loader runs.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const weightageRoutes: ScreenRoute[] = [
  screen('/set_weightage', 'set_weightage_landing', () => import('./SetWeightageLanding.vue'), {
    page_code: 'SCN_PMS_SET_WEIGHTAGE',
    page_type: 'landing',
  }),
]
