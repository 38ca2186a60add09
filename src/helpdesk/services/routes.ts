/*
 * Builds the routes for services and their categories from the shared screen definitions. The
 * landing page comes from `masterRoutes`, while the pages for adding and editing are registered
 * here. Definitions and pages are imported on demand.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { serviceCategoryScreens, serviceScreens } from './screens'

/** Returns the routes of a list whose records are added and edited on separate pages. */
function screensOf(
  { code, places: { landing, add, edit } }: typeof serviceScreens,
  definition: Parameters<typeof masterRoutes>[1],
  addPage: () => Promise<unknown>,
  editPage = addPage,
): ScreenRoute[] {
  // Only the landing place is passed on, since the other two are added below. Without an
  // `editPage`, one component serves both, as for categories.
  return [
    ...masterRoutes({ code, places: { landing } }, definition),
    screen(add.path, add.name, addPage, { page_code: code, page_type: 'add_screen' }),
    screen(edit.path, edit.name, editPage, { page_code: code, page_type: 'edit_screen' }, true),
  ]
}

export const serviceRoutes: ScreenRoute[] = [
  ...screensOf(
    serviceCategoryScreens,
    async () => (await import('./service-category')).serviceCategory,
    () => import('./ServiceCategoryForm.vue'),
  ),
  ...screensOf(
    serviceScreens,
    async () => (await import('./service-master')).service,
    () => import('./AddServicePage.vue'),
    () => import('./EditServicePage.vue'),
  ),
]
