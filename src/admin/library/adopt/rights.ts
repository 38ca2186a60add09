import { screen_auth } from '@/frame/session/rights'
import { isPlatformOwner } from '@/frame/session/session'

/** The screen codes for the tenant's own copies, by kind of template. */
const SCREENS = {
  checklist: 'SCN_CHCK_MY_CHECKLIST',
  kpilist: 'SCN_PMS_KPI_ADDITION',
  tickets: 'SCN_SERVICE',
  minutes: 'SCN_TKT_MEETINGS',
  role_assignments: 'SCN_ROLE_ASSIGNMENT_FUNCTIONS',
}

/** Whether the user may adopt templates of this kind for their organisation. */
export const mayAdopt = (kind: keyof typeof SCREENS) =>
  !isPlatformOwner() && screen_auth(SCREENS[kind], 'add_screen')
