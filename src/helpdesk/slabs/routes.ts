import type { ScreenRoute } from '@/frame/screen-route'

export const ticketSlabRoutes: ScreenRoute[] = []
