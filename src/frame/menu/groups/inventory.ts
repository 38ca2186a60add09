/*
 * Builds the Inventory menu: items, their upload and warehouses at the top, and the lists that
 * classify items under Set-up.
 */
import { anyProduct, group } from '../menu-items'

/**
 * Item divisions and Item categories are not the Divisions and Categories of the organisation
 * menu: they have other addresses, and codes that start with SCRN_ instead of SCN_.
 */
export const inventoryMenu = group('Inventory', [
  anyProduct('Items', '/item_mstr', 'SCRN_ITEM'),
  anyProduct('Upload items', '/item_mstr/upload', 'SCRN_ITEM_UPLOAD'),
  anyProduct('Warehouses', '/warehouse_mstr', 'SCRN_WAREHOUSE'),
  group('Set-up', [
    anyProduct('Item divisions', '/division_landing', 'SCRN_DIVISION_ITEM'),
    anyProduct('Sections', '/section_landing', 'SCRN_SECTION'),
    anyProduct('Item categories', '/item_category_landing', 'SCRN_ITEM_CATEGORY'),
    anyProduct('Item types', '/item_type_landing', 'SCRN_ITEM_TYPE'),
    anyProduct('Item classifications', '/item_class_landing', 'SCRN_ITEM_CLASSIFICATION'),
    anyProduct('HSN codes', '/hs_code_landing', 'SCRN_HS_CODE'),
    anyProduct('Tax rates', '/tax_rate', 'SCRN_TAX_RATE'),
    anyProduct('Shelf life', '/shelf_life_landing', 'SCRN_SHELF_LIFE'),
    anyProduct('Attribute groups', '/attribute_lookup_group', 'SCRN_ATTRIBUTE_LOOKUP_GROUP'),
  ]),
])
