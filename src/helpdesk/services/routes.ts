import { screen, type ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { service } from './service-master'
import { serviceCategory } from './service-category'

export const serviceRoutes: ScreenRoute[] = [
  ...masterRoutes(serviceCategory),
  ...masterRoutes(service),
  screen('/service/add', 'add_service_page', () => import('./AddServicePage.vue'), {
    page_code: 'SCN_SERVICE',
    page_type: 'add_screen',
  }),
  screen(
    '/service/edit/:id',
    'edit_service_page',
    () => import('./EditServicePage.vue'),
    { page_code: 'SCN_SERVICE', page_type: 'edit_screen' },
    true,
  ),
]
