import type { ScreenRoute } from '@/frame/screen-route'
import { checklistRoutes } from './checklists/routes'

export const routes: ScreenRoute[] = [...checklistRoutes]
