/*
 * Registers two landing screens under "/ticket" and "/ticket_reports", each with a loader that
 * imports its component only when called.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const ticketListRoutes: ScreenRoute[] = [
  screen('/ticket', 'helpdesk_ticket_list', () => import('./HelpdeskTicketList.vue'), {
    page_code: 'SCN_TKT_TICKETS',
    page_type: 'landing',
  }),
  screen('/ticket_reports', 'ticket_reports', () => import('./TicketReports.vue'), {
    page_code: 'SCN_TKT_REPORTS',
    page_type: 'landing',
  }),
]
