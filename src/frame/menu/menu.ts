import {
  mdiAccountGroupOutline,
  mdiAccountOutline,
  mdiAccountStarOutline,
  mdiCheckAll,
  mdiCheckDecagramOutline,
  mdiClipboardCheckOutline,
  mdiFormatListBulleted,
  mdiHomeOutline,
  mdiPencilBoxOutline,
  mdiSpeedometer,
  mdiTab,
  mdiViewListOutline,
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
import { group, masters, open, performance } from './menu-items'

/** The whole side menu, each large group in a file of its own. An item appears once the screen behind it exists. */
export const menu: MenuItem[] = [
  { name: 'Space', onlytextviews: true, underline: true, isnonadmintoshow: true, iscommontoshow: true },
  open('Home', mdiHomeOutline, '/admin_landing', { iscommontoshow: true }),
  open('My tasks', mdiClipboardCheckOutline, '/show_list', { isnonadmintoshow: true }),
  masters('Approvals', mdiCheckDecagramOutline, '/approval_inbox', 'SCN_APPROVAL_INBOX'),
  group(
    'My pages',
    mdiAccountStarOutline,
    [
      performance('My profile', mdiAccountOutline, '/profile', 'SCN_PMS_MY_PERFORMANCE'),
      performance('My scorecard', mdiSpeedometer, '/employee_scored', 'SCN_PMS_MY_PERFORMANCE'),
      performance('My KPI updates', mdiPencilBoxOutline, '/employee_kpi_updation', 'SCN_PMS_MY_PERFORMANCE'),
      performance('My team', mdiAccountGroupOutline, '/team_list', 'SCN_PMS_MY_PERFORMANCE'),
      open('Close several tasks', mdiCheckAll, '/myTasks', { isnonadmintoshow: true }),
      open('Work by kind', mdiViewListOutline, '/my_items_list', { isnonadmintoshow: true }),
      open('All work in one list', mdiFormatListBulleted, '/my_items_tabs', { isnonadmintoshow: true }),
      open('Tasks and calendar in tabs', mdiTab, '/show_list_tabs', { isnonadmintoshow: true }),
    ],
    { isnonadmintoshow: true },
  ),
  checklistMenu,
  helpDeskMenu,
  liftCareMenu,
  engagementMenu,
  performanceMenu,
  planningMenu,
  inventoryMenu,
  dashboardMenu,
  organisationMenu,
  ...platformMenu,
]
