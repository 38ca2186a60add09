import { screen, type ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { objective, strategyGroup } from './planning-masters'

export const strategyRoutes: ScreenRoute[] = [
  screen('/set_strategy', 'set_strategy_landing', () => import('./SetStrategyLanding.vue'), {
    page_code: 'SCN_STRATEGY',
    page_type: 'landing',
  }),
  ...[objective, strategyGroup].flatMap(masterRoutes),
]
