import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

/** Routes to the list of items and to their upload. */
export const itemListRoutes: ScreenRoute[] = [
  screen('/item_mstr', 'item_mstr_landing', () => import('./ItemMstrLanding.vue'), {
    page_code: 'SCRN_ITEM',
    page_type: 'landing',
  }),
  screen('/item_mstr/upload', 'item_mstr_excel_upload', () => import('../upload/ItemMstrExcelUpload.vue'), {
    page_code: 'SCRN_ITEM_UPLOAD',
    page_type: 'landing',
  }),
]
