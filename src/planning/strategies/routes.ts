import type { ScreenRoute } from '@/frame/screen-route'

export const strategyRoutes: ScreenRoute[] = []
