/*
 * Registers the pages for adding and editing a ticket slab, which share a page code but differ in
 * their page type.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const ticketSlabRoutes: ScreenRoute[] = [
  screen('/slab/ticket/add', 'ticket_slab_add', () => import('./TicketSlabAdd.vue'), {
    page_code: 'SCN_SLAB',
    page_type: 'add_screen',
  }),
  screen(
    '/slab/ticket/edit/:id',
    'ticket_slab_edit',
    () => import('./TicketSlabEdit.vue'),
    { page_code: 'SCN_SLAB', page_type: 'edit_screen' },
    true,
  ),
]
