import { masterRoutes } from '@/frame/masters/routes'
import { screensOf } from '../screens-of'
import { customerCommentScreens } from './raise/screens'

/** The screens on which service tickets are raised, worked on and looked up. */
export const ticketPages = [
  ...screensOf('SCN_FMS_TICKETS', [
    ['/fms_tickets', 'fms_tickets_landing', 'landing', () => import('./FmsTicketsLanding.vue')],
    ['/ticket_work', 'ticket_work', 'landing', () => import('./work/TicketWork.vue')],
    ['/technical_chart', 'technical_chart', 'landing', () => import('./charts/TechnicalChart.vue')],
    ['/fms_ticket_add', 'raise_fms_ticket', 'add_screen', () => import('./raise/RaiseFmsTicket.vue')],
  ]),
  ...masterRoutes(
    { code: customerCommentScreens.code, places: { add: customerCommentScreens.places.add } },
    async () => (await import('./raise/customer-comment')).customerComment,
  ),
]
