import {
  mdiBarcode,
  mdiCalendarClockOutline,
  mdiCogOutline,
  mdiCubeOutline,
  mdiFileTreeOutline,
  mdiFormatListGroup,
  mdiPercentOutline,
  mdiShapeOutline,
  mdiTagMultipleOutline,
  mdiTagOutline,
  mdiUploadOutline,
  mdiViewGridOutline,
  mdiWarehouse,
} from '@mdi/js'
import { group, inventory } from '../menu-items'

export const inventoryMenu = group('Inventory', mdiWarehouse, [
  inventory('Items', mdiCubeOutline, '/item_mstr', 'SCRN_ITEM'),
  inventory('Upload items', mdiUploadOutline, '/item_mstr/upload', 'SCRN_ITEM_UPLOAD'),
  inventory('Warehouses', mdiWarehouse, '/warehouse_mstr', 'SCRN_WAREHOUSE'),
  group('Set-up', mdiCogOutline, [
    inventory('Item divisions', mdiFileTreeOutline, '/division_landing', 'SCRN_DIVISION_ITEM'),
    inventory('Sections', mdiViewGridOutline, '/section_landing', 'SCRN_SECTION'),
    inventory('Item categories', mdiTagOutline, '/item_category_landing', 'SCRN_ITEM_CATEGORY'),
    inventory('Item types', mdiShapeOutline, '/item_type_landing', 'SCRN_ITEM_TYPE'),
    inventory(
      'Item classifications',
      mdiTagMultipleOutline,
      '/item_class_landing',
      'SCRN_ITEM_CLASSIFICATION',
    ),
    inventory('HSN codes', mdiBarcode, '/hs_code_landing', 'SCRN_HS_CODE'),
    inventory('Tax rates', mdiPercentOutline, '/tax_rate', 'SCRN_TAX_RATE'),
    inventory('Shelf life', mdiCalendarClockOutline, '/shelf_life_landing', 'SCRN_SHELF_LIFE'),
    inventory(
      'Attribute groups',
      mdiFormatListGroup,
      '/attribute_lookup_group',
      'SCRN_ATTRIBUTE_LOOKUP_GROUP',
    ),
  ]),
])
