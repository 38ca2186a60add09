/*
 * Registers the report and the details of a form under one page code, and turns their query
 * parameters into props.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { toId } from '@/kit/values/ids'

const reports = { page_code: 'SCN_CHCK_REPORTS', page_type: 'landing' } as const

export const formReportRoutes: ScreenRoute[] = [
  screen(
    '/showlist_all_report',
    'dynamic_form_report',
    () => import('./DynamicFormReport.vue'),
    reports,
    ({ query }) => ({ person: toId(query.passed_users_id) }),
  ),
  screen(
    '/dynamicFormDetails',
    'dynamicFormDetails',
    () => import('./DynamicFormDetails.vue'),
    reports,
    ({ query }) => ({
      rows: query.form_data,
      name: String(query.form_name ?? ''),
      work: String(query.taskOrSubtask ?? ''),
      key: String(query.form_data),
    }),
  ),
]
