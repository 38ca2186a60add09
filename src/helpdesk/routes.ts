/*
 * Joins the screen routes of the help desk areas into one list. Each area defines its own routes,
 * so a new screen in one of them needs no change here.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { ticketListRoutes } from './lists/routes'
import { meetingRoutes } from './meetings/routes'
import { serviceRoutes } from './services/routes'
import { ticketSlabRoutes } from './slabs/routes'
import { ticketRoutes } from './tickets/routes'
import { ticketViewRoutes } from './view/routes'
import { ticketWorkRoutes } from './work/routes'

export const routes: ScreenRoute[] = [
  ...ticketSlabRoutes,
  ...ticketListRoutes,
  ...meetingRoutes,
  ...serviceRoutes,
  ...ticketRoutes,
  ...ticketViewRoutes,
  ...ticketWorkRoutes,
]
