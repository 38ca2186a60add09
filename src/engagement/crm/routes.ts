import type { ScreenRoute } from '@/frame/screen-route'

export const crmRoutes: ScreenRoute[] = []
