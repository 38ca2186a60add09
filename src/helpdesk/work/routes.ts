/*
 * Contributes no screens: the exported list of routes is empty.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'

export const ticketWorkRoutes: ScreenRoute[] = []
