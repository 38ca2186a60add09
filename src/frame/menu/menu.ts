import {
  mdiAccountStarOutline,
  mdiChartLine,
  mdiCheckDecagramOutline,
  mdiClipboardCheckOutline,
  mdiElevatorPassengerOutline,
  mdiFormatListChecks,
  mdiHandshakeOutline,
  mdiHomeOutline,
  mdiLifebuoy,
  mdiOfficeBuildingOutline,
  mdiStrategy,
  mdiViewDashboardOutline,
  mdiWarehouse,
} from '@mdi/js'
import { checklistMenu } from './groups/checklists'
import { dashboardMenu } from './groups/dashboards'
import { engagementMenu } from './groups/engagement'
import { helpDeskMenu } from './groups/help-desk'
import { inventoryMenu } from './groups/inventory'
import { liftCareMenu } from './groups/lift-care'
import { organisationMenu } from './groups/organisation'
import { performanceMenu } from './groups/performance'
import { planningMenu } from './groups/planning'
import { platformMenu } from './groups/platform'
import type { MenuItem } from './menu-filter'
import { anyProduct, group, open, withIcon } from './menu-items'

/** The whole side menu. Large groups have their own files. An item appears once its screen exists. */
export const menu: MenuItem[] = [
  { name: 'Space', onlytextviews: true, underline: true, isnonadmintoshow: true, iscommontoshow: true },
  withIcon(mdiHomeOutline, open('Home', '/admin_landing', { iscommontoshow: true })),
  withIcon(mdiClipboardCheckOutline, open('My tasks', '/show_list', { isnonadmintoshow: true })),
  withIcon(mdiCheckDecagramOutline, anyProduct('Approvals', '/approval_inbox', 'SCN_APPROVAL_INBOX')),
  withIcon(
    mdiAccountStarOutline,
    group(
      'My pages',
      [
        open('My profile', '/profile', { isnonadmintoshow: true }),
        open('My scorecard', '/employee_scored', { isnonadmintoshow: true }),
        open('My KPI updates', '/employee_kpi_updation', { isnonadmintoshow: true }),
        open('My team', '/team_list', { isnonadmintoshow: true }),
        open('Close several tasks', '/myTasks', { isnonadmintoshow: true }),
        open('Work by kind', '/my_items_list', { isnonadmintoshow: true }),
        open('All work in one list', '/my_items_tabs', { isnonadmintoshow: true }),
        open('Tasks and calendar in tabs', '/show_list_tabs', { isnonadmintoshow: true }),
      ],
      { isnonadmintoshow: true },
    ),
  ),
  withIcon(mdiFormatListChecks, checklistMenu),
  withIcon(mdiLifebuoy, helpDeskMenu),
  withIcon(mdiElevatorPassengerOutline, liftCareMenu),
  withIcon(mdiHandshakeOutline, engagementMenu),
  withIcon(mdiChartLine, performanceMenu),
  withIcon(mdiStrategy, planningMenu),
  withIcon(mdiWarehouse, inventoryMenu),
  withIcon(mdiViewDashboardOutline, dashboardMenu),
  withIcon(mdiOfficeBuildingOutline, organisationMenu),
  ...platformMenu,
]
