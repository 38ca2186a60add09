/*
 * Builds the Help desk menu, with tickets, meetings and reports at the top and the service lists
 * under Set-up.
 */
import { group, helpDesk } from '../menu-items'

export const helpDeskMenu = group('Help desk', [
  helpDesk('Tickets', '/ticket', 'SCN_TKT_TICKETS'),
  helpDesk('Meetings', '/meetings', 'SCN_TKT_MEETINGS'),
  helpDesk('Ticket reports', '/ticket_reports', 'SCN_TKT_REPORTS'),
  group('Set-up', [
    helpDesk('Services', '/service', 'SCN_SERVICE'),
    helpDesk('Service categories', '/servicecategory', 'SCN_SERVICE_CATEGORY'),
  ]),
])
