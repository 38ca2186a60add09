/*
 * Joins the route lists of the performance areas into one array. The entries are copied when this
 * module is first evaluated, so routes added to an area's list later do not appear here, and a new
 * area needs both an import and a spread.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { actualRoutes } from './actuals/routes'
import { appraisalRoutes } from './appraisal/routes'
import { assignmentRoutes } from './assignments/routes'
import { orgChartRoutes } from './chart/routes'
import { incentiveRoutes } from './incentives/routes'
import { kpiRoutes } from './kpis/routes'
import { planRoutes } from './plans/routes'
import { profileRoutes } from './profile/routes'
import { ratingRoutes } from './ratings/routes'
import { scorecardRoutes } from './scorecard/routes'
import { targetRoutes } from './targets/routes'
import { weightageRoutes } from './weightage/routes'

export const routes: ScreenRoute[] = [
  ...orgChartRoutes,
  ...kpiRoutes,
  ...assignmentRoutes,
  ...planRoutes,
  ...ratingRoutes,
  ...profileRoutes,
  ...scorecardRoutes,
  ...weightageRoutes,
  ...targetRoutes,
  ...actualRoutes,
  ...appraisalRoutes,
  ...incentiveRoutes,
]
