import type { ScreenRoute } from '@/frame/screen-route'

export const statementRoutes: ScreenRoute[] = []
