import type { RouteLocation } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

const access = { page_code: 'SCN_PMS_MY_PERFORMANCE', page_type: 'landing', isnoadmintoshow: true } as const

/** Returns the employee in the address, if any. The key makes each profile a separate page. */
function profileOf({ path, query }: RouteLocation) {
  const asked = String(query.logged_emp_id_reportees ?? '')
  const employee = /^\d+$/.test(asked) ? asked : undefined
  return { key: `${path} ${employee ?? ''}`, employee, fromChart: String(query.flag) === '1' }
}

const page = () => import('./ProfilePage.vue')

export const profileRoutes: ScreenRoute[] = [
  screen('/profile', 'profile', page, access, profileOf),
  screen('/team_list', 'team_list', page, access, profileOf),
]
