/*
 * Declares the list, add and edit screens of role assignments, which share one screen code and
 * differ in the kind of right they ask for. Each component is imported when its route is needed.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

const page_code = 'SCN_ROLE_ASSIGNMENT_FUNCTIONS'

/**
 * Turns a query value into an id: "5" becomes 5, while a missing value, "abc" and "0" all become
 * undefined, so the list gets no preselection from them.
 */
const toId = (value: unknown) => Number(value) || undefined

export const roleAssignmentsRoutes: ScreenRoute[] = [
  screen(
    '/role_assignments',
    'role_assignments',
    () => import('./RoleAssignments.vue'),
    { page_code, page_type: 'landing' },
    ({ query }) => ({ designation: toId(query.designation_id), department: toId(query.department_id) }),
  ),
  screen('/role_assignments/add', 'role_assignments_add', () => import('./RoleAssignmentsAdd.vue'), {
    page_code,
    page_type: 'add_screen',
  }),
  screen('/role_assignments/edit/:id', 'role_assignments_edit', () => import('./RoleAssignmentsEdit.vue'), {
    page_code,
    page_type: 'edit_screen',
  }),
]
