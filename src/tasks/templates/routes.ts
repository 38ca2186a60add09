/*
 * Opens the page that turns the template with the id in the address into a checklist.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const templateRoutes: ScreenRoute[] = [
  screen(
    '/master_checklist/from_template/:id',
    'checklist_from_template',
    () => import('./ChecklistFromTemplate.vue'),
    { page_code: 'SCN_CHCK_MY_CHECKLIST', page_type: 'add_screen' },
    true,
  ),
]
