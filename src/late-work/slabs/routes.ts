/*
 * Lists the landing page for slabs and the pages to add and edit a checklist slab, all under one
 * page code but each with its own right.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

const slabs = (page_type: RightName) => ({ page_code: 'SCN_SLAB', page_type })

export const slabRoutes: ScreenRoute[] = [
  screen('/slab', 'slab_landing', () => import('./SlabLanding.vue'), slabs('landing')),
  screen(
    '/slab/checklist/add',
    'checklist_slab_add',
    () => import('./ChecklistSlabAdd.vue'),
    slabs('add_screen'),
  ),
  screen(
    '/slab/checklist/edit/:id',
    'checklist_slab_edit',
    () => import('./ChecklistSlabEdit.vue'),
    slabs('edit_screen'),
    true,
  ),
]
