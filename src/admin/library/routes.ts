import { screen, type ScreenRoute } from '@/frame/screen-route'

const tenantsToo = { page_code: 'SCN_TEMPLATE_LIBRARY', page_type: 'landing', iscommontoshow: true } as const
const owner = { iscommontoshow: true } as const

/** The library of templates, and the pages on which single entries of it are kept. */
export const libraryRoutes: ScreenRoute[] = [
  screen(
    '/checklist_Template_page',
    'checklist_Template_page',
    () => import('./TemplateLibrary.vue'),
    tenantsToo,
    // "?tab_selections_name=tickets" opens that tab, also from another one.
    ({ query }) => ({ key: String(query.tab_selections_name ?? '') }),
  ),
  screen(
    '/admin_role_assignments_add',
    'admin_role_assignments_add',
    () => import('./roles/PlacedForm.vue'),
    owner,
    () => ({ kind: 'role_assignments' }),
  ),
  screen(
    '/admin_skills_add',
    'admin_skills_add',
    () => import('./roles/PlacedForm.vue'),
    owner,
    () => ({
      kind: 'skills',
    }),
  ),
]
