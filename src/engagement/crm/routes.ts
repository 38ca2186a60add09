import { screen, type ScreenRoute } from '@/frame/screen-route'
import type { RightName } from '@/frame/session'
import { masterRoutes } from '@/frame/masters/routes'
import { accounts } from './account'
import { leads } from './lead'

const accountForm = () => import('./AccountForm.vue')
const leadForm = () => import('./LeadForm.vue')

const account = (page_type: RightName) => ({ page_code: accounts.code, page_type })
const lead = (page_type: RightName) => ({ page_code: leads.code, page_type })

export const crmRoutes: ScreenRoute[] = [
  ...masterRoutes(accounts),
  screen('/crm/add', 'crm_account_add', accountForm, account('add_screen')),
  screen('/crm/edit/:id', 'crm_account_edit', accountForm, account('edit_screen'), true),
  screen('/lead_landing', 'lead_landing', () => import('./LeadLanding.vue'), lead('landing')),
  screen('/lead_add', 'lead_add', leadForm, lead('add_screen')),
  screen('/lead_edit/:id', 'lead_edit', leadForm, lead('edit_screen'), true),
]
