/*
 * Joins the goal, strategy and statement routes into one list, in that order.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { goalRoutes } from './goals/routes'
import { statementRoutes } from './statements/routes'
import { strategyRoutes } from './strategies/routes'

export const routes: ScreenRoute[] = [...goalRoutes, ...strategyRoutes, ...statementRoutes]
