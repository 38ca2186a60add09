import type { ScreenRoute } from '@/frame/screen-route'
import { checklistRoutes } from './checklists/routes'
import { listRoutes } from './lists/routes'

export const routes: ScreenRoute[] = [...checklistRoutes, ...listRoutes]
