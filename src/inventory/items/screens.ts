import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

const form = () => import('./record/ItemMstrAddEdit.vue')
const landing = { page_code: 'SCRN_ITEM', page_type: 'landing' } as const
const adding = { page_code: 'SCRN_ITEM', page_type: 'add_screen' } as const

/** Routes to the pages of an item. Approvers decide on the page where others edit it. */
export const itemScreens: ScreenRoute[] = [
  screen('/item_mstr/add', 'item_mstr_add', form, adding),
  screen(
    '/item_mstr/add_material',
    'add_material_form',
    () => import('./record/AddMaterialForm.vue'),
    adding,
  ),
  screen('/item_mstr/edit/:id', 'item_mstr_edit', form, landing, true),
  screen('/item_mstr/view/:id', 'item_mstr_view', form, landing, true),
]
