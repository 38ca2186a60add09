/*
 * Builds the routes for accounts and leads from the paths and names in `screens.ts`. The landing
 * page for accounts comes from `masterRoutes`, while that for leads is a page of its own. Each
 * form serves both adding and editing, so the right passed with the route tells the two uses
 * apart.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'
import { masterRoutes } from '@/frame/masters/routes'
import { accountScreens, leadScreens } from './screens'

/**
 * The import runs when the function is called, so the form is not loaded together with the routes.
 */
const accountForm = () => import('./AccountForm.vue')
const leadForm = () => import('./LeadForm.vue')

const accounts = accountScreens.places
const leads = leadScreens.places
const account = (page_type: RightName) => ({ page_code: accountScreens.code, page_type })
const lead = (page_type: RightName) => ({ page_code: leadScreens.code, page_type })

export const crmRoutes: ScreenRoute[] = [
  ...masterRoutes(
    { code: accountScreens.code, places: { landing: accounts.landing } },
    async () => (await import('./account')).accounts,
  ),
  screen(accounts.add.path, accounts.add.name, accountForm, account('add_screen')),
  screen(accounts.edit.path, accounts.edit.name, accountForm, account('edit_screen'), true),
  screen(leads.landing.path, leads.landing.name, () => import('./LeadLanding.vue'), lead('landing')),
  screen(leads.add.path, leads.add.name, leadForm, lead('add_screen')),
  screen(leads.edit.path, leads.edit.name, leadForm, lead('edit_screen'), true),
]
