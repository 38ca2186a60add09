/*
 * Declares the appraisal screens. Each joins a path and a route name to a page, which is imported
 * only when it is needed, and to the page code and right that belong to it.
 */
import type { RouteLocation } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'
import { requestOf } from './rating/scorecard-request'

/**
 * Both cycle screens share this page code and differ only in the right.
 */
const cycle = (page_type: RightName) => ({ page_code: 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE', page_type })
/**
 * `as const` keeps "landing" a literal type instead of widening it to string.
 */
const ratings = { page_code: 'SCN_APPRAISAL_VIEW_APPRAISAL', page_type: 'landing' } as const

/**
 * The full path includes the query, so another `itemObj` also gives another key.
 */
const asked = ({ fullPath, query }: RouteLocation) => ({ key: fullPath, request: requestOf(query.itemObj) })

export const appraisalRoutes: ScreenRoute[] = [
  screen(
    '/appraisal_add',
    'appraisal_add',
    () => import('./cycle/AppraisalConfiguration.vue'),
    cycle('landing'),
  ),
  screen(
    '/appraisalperiod/add',
    'add_appraisal_period',
    () => import('./cycle/AddAppraisalPeriod.vue'),
    cycle('add_screen'),
  ),
  screen('/appraisal', 'appraisal_page', () => import('./reportees/AppraisalPage.vue'), ratings),
  screen('/appraisal_trend', 'appraisal_trend_page', () => import('./trend/AppraisalTrendPage.vue'), {
    page_code: 'SCN_APPRISALTRENDREPORT',
    page_type: 'landing',
  }),
  screen(
    '/reportees_rating_updates',
    'reportees_rating_list',
    () => import('./reportees/ReporteesRatingList.vue'),
    ratings,
  ),
  screen(
    '/reportees_rating_updates/scorecard',
    'scorecardUpadateReportees',
    () => import('./rating/ReporteeScorecardPage.vue'),
    ratings,
    asked,
  ),
]
