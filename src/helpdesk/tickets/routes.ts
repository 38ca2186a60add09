/*
 * Registers two pages for adding a ticket and one for editing it. A helper gives them a common
 * page code, and both add pages carry the same right.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

const tickets = (page_type: RightName) => ({ page_code: 'SCN_TKT_TICKETS', page_type })

export const ticketRoutes: ScreenRoute[] = [
  screen('/ticket/add', 'raise_ticket_page', () => import('./RaiseTicketPage.vue'), tickets('add_screen')),
  screen('/ticket/add_simple', 'add_ticket_page', () => import('./AddTicketPage.vue'), tickets('add_screen')),
  screen(
    '/ticket/edit/:id',
    'edit_ticket_page',
    () => import('./EditTicketPage.vue'),
    tickets('edit_screen'),
    true,
  ),
]
