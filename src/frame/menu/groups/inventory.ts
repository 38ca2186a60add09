import { group, inventory } from '../menu-items'

export const inventoryMenu = group('Inventory', [
  inventory('Items', '/item_mstr', 'SCRN_ITEM'),
  inventory('Upload items', '/item_mstr/upload', 'SCRN_ITEM_UPLOAD'),
  inventory('Warehouses', '/warehouse_mstr', 'SCRN_WAREHOUSE'),
  group('Set-up', [
    inventory('Item divisions', '/division_landing', 'SCRN_DIVISION_ITEM'),
    inventory('Sections', '/section_landing', 'SCRN_SECTION'),
    inventory('Item categories', '/item_category_landing', 'SCRN_ITEM_CATEGORY'),
    inventory('Item types', '/item_type_landing', 'SCRN_ITEM_TYPE'),
    inventory('Item classifications', '/item_class_landing', 'SCRN_ITEM_CLASSIFICATION'),
    inventory('HSN codes', '/hs_code_landing', 'SCRN_HS_CODE'),
    inventory('Tax rates', '/tax_rate', 'SCRN_TAX_RATE'),
    inventory('Shelf life', '/shelf_life_landing', 'SCRN_SHELF_LIFE'),
    inventory('Attribute groups', '/attribute_lookup_group', 'SCRN_ATTRIBUTE_LOOKUP_GROUP'),
  ]),
])
