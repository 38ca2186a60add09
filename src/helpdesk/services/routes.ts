import { screen, type ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { serviceCategoryScreens, serviceScreens } from './screens'

const { code, places } = serviceScreens
const { landing, add, edit } = places

export const serviceRoutes: ScreenRoute[] = [
  ...masterRoutes(serviceCategoryScreens, async () => (await import('./service-category')).serviceCategory),
  ...masterRoutes({ code, places: { landing } }, async () => (await import('./service-master')).service),
  screen(add.path, add.name, () => import('./AddServicePage.vue'), {
    page_code: code,
    page_type: 'add_screen',
  }),
  screen(
    edit.path,
    edit.name,
    () => import('./EditServicePage.vue'),
    { page_code: code, page_type: 'edit_screen' },
    true,
  ),
]
