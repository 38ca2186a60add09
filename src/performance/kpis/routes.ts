/*
 * Routes the KPI list, and one form component under two addresses, for adding and for editing. The
 * three entries share a page code and differ in the page type, typed as `RightName`.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

const library = (page_type: RightName) => ({ page_code: 'SCN_PMS_KPI_ADDITION', page_type })

export const kpiRoutes: ScreenRoute[] = [
  screen('/kpi_additions', 'kpi_additions', () => import('./KpiLibraryPage.vue'), library('landing')),
  screen('/tbl_kpi_additions/add', 'kpi_add_form', () => import('./KpiForm.vue'), library('add_screen')),
  screen(
    '/tbl_kpi_additions/edit/:id',
    'kpi_edit_form',
    () => import('./KpiForm.vue'),
    library('edit_screen'),
    true,
  ),
]
