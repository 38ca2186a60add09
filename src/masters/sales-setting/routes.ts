/*
 * Declares the list of sales departments and the page that marks them, both under one screen code
 * but with different rights.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

const page_code = 'SCN_SALES_SETTING'

export const salesSettingRoutes: ScreenRoute[] = [
  screen('/sales_setting_landing', 'sales_setting_landing', () => import('./SalesSettingLanding.vue'), {
    page_code,
    page_type: 'landing',
  }),
  screen('/sales_setting/', 'sales_setting_mark', () => import('./SalesSettingMark.vue'), {
    page_code,
    page_type: 'add_screen',
  }),
]
