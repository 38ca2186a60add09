import type { RouteLocation } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/screen-route'
import type { RightName } from '@/frame/session'
import type { FormMode } from './employee/mandatory'

const employee = (path: string, name: string, mode: FormMode, page_type: RightName) =>
  ({
    ...screen(path, name, () => import('./employee/EmployeeForm.vue'), {
      page_code: 'SCN_EMPLOYEE',
      page_type,
    }),
    props: ({ params }: RouteLocation) => ({ mode, id: params.id, key: `${mode} ${params.id}` }),
  }) as ScreenRoute

export const routes: ScreenRoute[] = [
  employee('/employee_mstr/add', 'employee_add', 'add', 'add_screen'),
  employee('/employee_mstr/edit/:id', 'employee_edit', 'edit', 'edit_screen'),
  employee('/employee_mstr/view/:id', 'employee_view', 'view', 'landing'),
  screen(
    '/employee_mstr/reporting',
    'employee_reporting_lines',
    () => import('./reporting/EmployeeReportingLines.vue'),
    { page_code: 'SCN_EMPLOYEE', page_type: 'landing' },
  ),
]
