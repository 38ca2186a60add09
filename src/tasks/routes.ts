/*
 * Joins the routes of all task areas, reports included, into one list.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { caseRoutes } from './cases/routes'
import { checklistRoutes } from './checklists/routes'
import { formRoutes } from './forms/routes'
import { listRoutes } from './lists/routes'
import { myTaskRoutes } from './mytasks/routes'
import { answerRoutes } from './reports/answers/routes'
import { formReportRoutes } from './reports/forms/routes'
import { performanceRoutes } from './reports/performance/routes'
import { scoreRoutes } from './reports/scores/routes'
import { templateRoutes } from './templates/routes'

/**
 * Spreading keeps the list flat, in the order written here. The routes of a new area are part of
 * it only once they are imported and spread here too.
 */
export const routes: ScreenRoute[] = [
  ...checklistRoutes,
  ...caseRoutes,
  ...listRoutes,
  ...templateRoutes,
  ...formRoutes,
  ...myTaskRoutes,
  ...answerRoutes,
  ...formReportRoutes,
  ...scoreRoutes,
  ...performanceRoutes,
]
