/*
 * Lists the routes for modules, screens and common rights. Pages and definitions are imported only
 * when they are needed.
 */
import { masterRoutes } from '@/frame/masters/routes'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { catalogueScreens } from './screens'

const owner = { iscommontoshow: true } as const
const { modules, screens } = catalogueScreens

/**
 * Leaves out the landing place, because both lists share the page `/modules`, which has its own
 * route.
 */
const formsOf = ({ code, places: { add, edit } }: typeof modules) => ({ code, places: { add, edit } })

export const rightsRoutes: ScreenRoute[] = [
  screen('/modules', 'modules', () => import('./RightsCatalogue.vue'), owner),
  ...masterRoutes(formsOf(modules), async () => (await import('./catalogue')).catalogue.modules),
  ...masterRoutes(formsOf(screens), async () => (await import('./catalogue')).catalogue.screens),
  screen('/common_rights', 'common_rights', () => import('./CommonRightsPage.vue'), owner),
]
