/*
 * Declares the screens for users and employees, each with its path, name, lazily imported
 * component and the page code and type that go with it. The screens that add, edit and view an
 * employee share one form, and the `employee` helper tells them apart by mode.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'
import type { FormMode } from './employee/mandatory'

/**
 * The form gets its `mode` from this call and its `id` from the path. The add path has no `:id`,
 * so `id` is undefined there. Viewing passes "landing" as its page type, the same as the list of
 * employees.
 */
const employee = (path: string, name: string, mode: FormMode, page_type: RightName) =>
  screen(
    path,
    name,
    () => import('./employee/EmployeeForm.vue'),
    { page_code: 'SCN_EMPLOYEE', page_type },
    ({ params: { id } }) => ({ mode, id }),
  )

export const routes: ScreenRoute[] = [
  screen('/users', 'users_landing', () => import('./users/UsersLanding.vue'), {
    page_code: 'SCN_USERS',
    page_type: 'landing',
  }),
  screen('/users_mstr/add', 'user_add_form', () => import('./users/UserAddForm.vue'), {
    page_code: 'SCN_USERS',
    page_type: 'add_screen',
  }),
  screen(
    '/users_mstr/edit/:id',
    'user_edit_form',
    () => import('./users/UserEditForm.vue'),
    { page_code: 'SCN_USERS', page_type: 'edit_screen' },
    true,
  ),
  screen(
    '/employee_mstr/field_rights',
    'employee_field_rights',
    () => import('./users/EmployeeFieldRights.vue'),
    { page_code: 'SCN_EMPLOYEE_FIELD_RIGHTS', page_type: 'landing' },
  ),
  screen('/employee', 'employee_master_landing', () => import('./landing/EmployeeMasterLanding.vue'), {
    page_code: 'SCN_EMPLOYEE',
    page_type: 'landing',
  }),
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
