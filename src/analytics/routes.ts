/*
 * Lists the analytics screens, each with its address, its name and the page data that goes with
 * it. Components are given as import functions, so a screen's code is loaded only when its
 * function is called.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

/**
 * Shared by two screens, which `page_type` tells apart.
 */
const JEWELLERY = 'SCN_JEWELLERY_DASHBOARD'

/**
 * `kpi_bots` has `iscommontoshow` in place of a page code.
 */
export const routes: ScreenRoute[] = [
  screen('/dashboard_landing', 'dashboard_landing', () => import('./jewellery/BrandDashboardTabs.vue'), {
    page_code: JEWELLERY,
    page_type: 'landing',
  }),
  screen('/pellix_to_postgres', 'pellix_to_postgres', () => import('./jewellery/reload/SyncPage.vue'), {
    page_code: JEWELLERY,
    page_type: 'edit_screen',
  }),
  screen('/sales_stock_kzm', 'sales_stock_kzm', () => import('./sales-stock/SalesStockKzm.vue'), {
    page_code: 'SCN_SALES_DASHBOARD',
    page_type: 'landing',
  }),
  screen('/sales_stock_hestrel', 'sales_stock_hestrel', () => import('./sales-stock/SalesStockHestrel.vue'), {
    page_code: 'SCN_SALES_DASHBOARD_HESTREL',
    page_type: 'landing',
  }),
  screen('/analytics_handover', 'analytics_handover', () => import('./hand-over/AnalyticsHandover.vue'), {
    page_code: 'SCN_ANALYTICS',
    page_type: 'landing',
  }),
  screen('/kpi_bots', 'kpi_bots', () => import('./hand-over/AnalyticsSampleLoad.vue'), {
    iscommontoshow: true,
  }),
]
