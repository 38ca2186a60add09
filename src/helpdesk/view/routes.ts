/*
 * Registers the ticket view, whose component is loaded on demand through a dynamic import.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const ticketViewRoutes: ScreenRoute[] = [
  screen(
    '/ticket/view/:id',
    'ticket_view',
    () => import('./TicketView.vue'),
    { isnoadmintoshow: true },
    true,
  ),
]
