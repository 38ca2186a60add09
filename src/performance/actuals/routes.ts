/*
 * Registers the landing page for actuals and the page of one employee's KPI actuals, whose props
 * are worked out from the address by `resultsOf`.
 */
import type { RouteLocation } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

/** Returns the employee and year in the address. The key makes each employee's actuals a separate page. */
function resultsOf({ path, query }: RouteLocation) {
  const asked = String(query.employee_id ?? '')
  // Both conditions must hold: `employee_id=12` without the `AdminLvL` flag, or with a value that
  // is not all digits, leaves `employee` undefined.
  const employee = query.flags === 'AdminLvL' && /^\d+$/.test(asked) ? asked : undefined
  return { key: `${path} ${employee ?? ''}`, employee, openYear: String(query.year ?? '') }
}

export const actualRoutes: ScreenRoute[] = [
  screen('/kpi_updation_landing', 'actuals_landing', () => import('./ActualsLanding.vue'), {
    page_code: 'SCN_PMS_SET_TARGET',
    page_type: 'landing',
  }),
  screen(
    '/employee_kpi_updation',
    'employee_kpi_updation',
    () => import('./EmployeeKpiUpdation.vue'),
    { page_code: 'SCN_PMS_MY_PERFORMANCE', page_type: 'landing', isnoadmintoshow: true },
    resultsOf,
  ),
]
