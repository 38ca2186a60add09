import { screen, type ScreenRoute } from '@/frame/screen-route'

const JEWELLERY = 'SCN_JEWELLERY_DASHBOARD'

export const routes: ScreenRoute[] = [
  screen('/dashboard_landing', 'dashboard_landing', () => import('./jewellery/BrandDashboardTabs.vue'), {
    page_code: JEWELLERY,
    page_type: 'landing',
  }),
  screen('/pellix_to_postgres', 'pellix_to_postgres', () => import('./jewellery/reload/SyncPage.vue'), {
    page_code: JEWELLERY,
    page_type: 'edit_screen',
  }),
]
