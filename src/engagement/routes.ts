/*
 * Joins the route lists of the engagement areas into one, in the order they are spread here. A new
 * area must be added to this list.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { crmRoutes } from './crm/routes'
import { customerRoutes } from './customers/routes'
import { engagementMasterRoutes } from './masters/routes'
import { surveyRoutes } from './surveys/routes'
import { visitRoutes } from './visits/routes'
import { walkinRoutes } from './walkins/routes'

export const routes: ScreenRoute[] = [
  ...crmRoutes,
  ...customerRoutes,
  ...engagementMasterRoutes,
  ...surveyRoutes,
  ...visitRoutes,
  ...walkinRoutes,
]
