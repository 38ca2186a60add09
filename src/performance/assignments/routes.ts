/*
 * Declares the employee KPI screen, handing over its component as an import function that can run
 * on demand.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const assignmentRoutes: ScreenRoute[] = [
  screen('/employee_kpi', 'employee_kpi_page', () => import('./EmployeeKpiPage.vue'), {
    page_code: 'SCN_PMS_EMPLOYEE_KPI',
    page_type: 'landing',
  }),
]
