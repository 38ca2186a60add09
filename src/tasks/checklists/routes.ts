/*
 * Both routes pass the same page code and page type to `screen`, and a view is imported only when
 * its loader is called.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

const access = { page_code: 'SCN_CHCK_MY_CHECKLIST', page_type: 'landing' } as const

export const checklistRoutes: ScreenRoute[] = [
  screen(
    '/MainChecklist',
    'checklist_master_landing',
    () => import('./landing/ChecklistMasterLanding.vue'),
    access,
  ),
  screen(
    '/master_checklist/by_type',
    'checklist_masters_by_type',
    () => import('./by-type/ChecklistMastersByType.vue'),
    access,
  ),
]
