import type { ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/masters/engine/routes'
import { objective, strategyGroup } from './planning-masters'

export const strategyRoutes: ScreenRoute[] = [objective, strategyGroup].flatMap(masterRoutes)
