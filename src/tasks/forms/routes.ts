/*
 * Registers the landing screen for form maintenance, whose component loads only when opened.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const formRoutes: ScreenRoute[] = [
  screen('/form_maintenance', 'form_maintenance', () => import('./FormMaintenance.vue'), {
    page_code: 'SCN_CHCK_FORMS',
    page_type: 'landing',
  }),
]
