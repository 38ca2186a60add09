/*
 * Puts the strategy landing screen first, then spreads in the routes that `mastersRoutes` derives
 * from `planningScreens`; both import their components on demand.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { mastersRoutes } from '@/frame/masters/routes'
import { planningScreens } from './screens'

export const strategyRoutes: ScreenRoute[] = [
  screen('/set_strategy', 'set_strategy_landing', () => import('./SetStrategyLanding.vue'), {
    page_code: 'SCN_STRATEGY',
    page_type: 'landing',
  }),
  ...mastersRoutes(planningScreens, () => import('./planning-masters')),
]
