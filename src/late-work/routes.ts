/*
 * Joins the routes for escalations and slabs into one list.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { escalationRoutes } from './escalation/routes'
import { slabRoutes } from './slabs/routes'

export const routes: ScreenRoute[] = [...escalationRoutes, ...slabRoutes]
