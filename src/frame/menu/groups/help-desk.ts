import {
  mdiAccountMultipleOutline,
  mdiChartBoxOutline,
  mdiCogOutline,
  mdiLifebuoy,
  mdiRoomServiceOutline,
  mdiShapeOutline,
  mdiTicketOutline,
} from '@mdi/js'
import { group, helpDesk } from '../menu-items'

export const helpDeskMenu = group('Help desk', mdiLifebuoy, [
  helpDesk('Tickets', mdiTicketOutline, '/ticket', 'SCN_TKT_TICKETS'),
  helpDesk('Meetings', mdiAccountMultipleOutline, '/meetings', 'SCN_TKT_MEETINGS'),
  helpDesk('Ticket reports', mdiChartBoxOutline, '/ticket_reports', 'SCN_TKT_REPORTS'),
  group('Set-up', mdiCogOutline, [
    helpDesk('Services', mdiRoomServiceOutline, '/service', 'SCN_SERVICE'),
    helpDesk('Service categories', mdiShapeOutline, '/servicecategory', 'SCN_SERVICE_CATEGORY'),
  ]),
])
