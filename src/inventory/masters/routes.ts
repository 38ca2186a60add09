/*
 * Turns the screen addresses of the item masters into routes. Definitions and the form component
 * are imported inside functions, so their code loads only when a route asks for it.
 */
import { formProps, masterRoutes, mastersRoutes } from '@/frame/masters/routes'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { attributeGroupScreens, levelScreens, shelfLifeScreens } from './screens'

const { code, places } = shelfLifeScreens

/**
 * Shelf life passes only its landing to masterRoutes, because its form is a separate component
 * with its own route.
 */
export const masterScreens: ScreenRoute[] = [
  ...mastersRoutes(levelScreens, async () => (await import('./item-levels')).levelMasters),
  ...masterRoutes(attributeGroupScreens, async () => (await import('./attribute-group')).attributeGroup),
  ...masterRoutes(
    { code, places: { landing: places.landing } },
    async () => (await import('./shelf-life')).shelfLife,
  ),
  screen(
    places.form.path,
    places.form.name,
    () => import('./ShelfLifeAddEdit.vue'),
    { page_code: code, page_type: 'landing' },
    formProps(code, places.form),
  ),
]
