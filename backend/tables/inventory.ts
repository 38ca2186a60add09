/*
 * Declares the item master and the tables around it as plain data: each entry hands table() a
 * space-separated field list and, where needed, an options object. A field written as column>table
 * points at rows of another table, which may sit in another module, as spare_group_master does
 * with the other lift masters. Units, conversions, attributes, vendor codes, storage places and
 * bill of materials lines hang on an item through item_mstr_id, which they also name as owner.
 * Apart from the table() calls at load time, the only logic is the two small functions in the
 * names of item.
 */
import { table } from '../engine/schema'

/**
 * An owner must be spelled exactly like a column in the same field list, as hs_code_id is in
 * hsn_tax. The by and names options may also use columns that the list leaves out, such as active
 * and created_by. Renaming a column of item therefore means changing its field list, same, names
 * and the two functions together. Some references point back into their own table: copy_item_id
 * and material_item_id to item, parent_id to ware_house. The ids of in_complete_item have no >
 * target, so they are plain values there, and its three [] fields name no table either.
 */
export const inventory = {
  item: table(
    `
    spare_group_master_id>spare_group_master spare_parts_master_id>spare_parts_master
    item_category_id>item_category item_type_id>item_type item_classification_id>item_classification
    hs_code_id>hs_code hs_code_desc name brand colors packaging_unit ware_house_id>ware_house only_code
    item_code bar_code vendor_bar_code image_name image_url copy_item_id>item ltr_content_ratio
    is_content_ltr package_flag material_id>material_mstr material_item_id>item created_date
    approved_status approved_by approved_on reason_for_inactivation
  `,
    {
      screen: 'SCRN_ITEM',
      title: 'name',
      lists: 'item_code name item_category_name vendor_bar_code created_date reason_for_inactivation',
      same: { division_id: 'spare_group_master_id', section_id: 'spare_parts_master_id' },
      names: {
        item_category_name: 'item_category_id',
        item_type_name: 'item_type_id',
        item_classification_name: 'item_classification_id',
        created_by_name: 'created_by',
        division_name: 'spare_group_master_id',
        section_name: 'spare_parts_master_id',
        created_at: 'created_date',
        // Lists send these two ids under both names.
        division_id: (item) => item.spare_group_master_id ?? null,
        // section_name already uses the string 'spare_parts_master_id' for the readable name, so
        // the raw id comes from a function instead. An item with spare_parts_master_id 12 gives
        // section_id 12. A missing id becomes null, which keeps the key when the row is turned
        // into JSON, where undefined would be dropped. Using ?? and not || means that 0 or an
        // empty string passes through unchanged.
        section_id: (item) => item.spare_parts_master_id ?? null,
      },
    },
  ),
  item_uom: table('item_mstr_id>item type uom_id>uom', { owner: 'item_mstr_id' }),
  item_uom_conversions: table('item_mstr_id>item from_uom_id>uom to_uom_id>uom factors', {
    owner: 'item_mstr_id',
  }),
  item_mstr_attribute: table(
    `
    item_mstr_id>item attribute_type_id>attribute_lookup_type field_type
    attribute_list_id>attribute_lookup attribute_text warranty_from_period warranty_to_period
  `,
    { owner: 'item_mstr_id' },
  ),
  item_vendor_product_code: table('item_mstr_id>item bar_code', {
    owner: 'item_mstr_id',
    by: 'active item_mstr_id',
  }),
  year_mark_space: table('item_mstr_id>item stock_point_id>ware_house storage_section_id>ware_house', {
    owner: 'item_mstr_id',
    names: { stock_point_name: 'stock_point_id', storage_section_name: 'storage_section_id' },
  }),
  item_mstr_bom: table('item_mstr_id>item bom_item_id>item quantity', { owner: 'item_mstr_id' }),
  item_category: table(
    `
    name code description spare_group_master_id>spare_group_master
    spare_parts_master_id>spare_parts_master
  `,
    {
      screen: 'SCRN_ITEM_CATEGORY',
      names: { spare_parts_master_name: 'spare_parts_master_id' },
      shared: true,
    },
  ),
  item_type: table('name code description', { screen: 'SCRN_ITEM_TYPE', shared: true }),
  item_classification: table('name code description', { screen: 'SCRN_ITEM_CLASSIFICATION', shared: true }),
  item_code_setting: table(`
    first_part second_part third_part fourth_part fifth_part overall_part refresh_prefix digit_prefix
  `),
  item_field_config: table('field_order field_display_name'),
  shelf_life: table('item_category_id>item_category no_of_life_days', {
    screen: 'SCRN_SHELF_LIFE',
    names: { item_category_name: 'item_category_id' },
    shared: true,
  }),
  hs_code: table(
    `
    name description item_category_id>item_category purchase_rate selling_rate purchase_tax_id>tax_rate
    selling_tax_id>tax_rate
  `,
    { screen: 'SCRN_HS_CODE', names: { item_category_name: 'item_category_id' }, shared: true },
  ),
  hsn_tax: table('hs_code_id>hs_code tax_id>tax_rate is_included_in_po to_be_added_in_cogs', {
    owner: 'hs_code_id',
  }),
  tax_rate: table(
    `
    tax_name description tax_agency_id>tax_agency tax_rate_type valid_from effective_from
    filling_recovery filling_date reporting_method sales_flag sales_rate purchase_flag purchase_rate
    report_avbl gst_state
  `,
    { screen: 'SCRN_TAX_RATE', names: { taxes_agency_name: 'tax_agency_id' }, shared: true },
  ),
  tax_agency: table('name'),
  ware_house: table(
    `
    name typ_of_warehouse parent_id>ware_house site_point_id storage_location_id stock_point_id
    storage_section_id bin_group_id business_center_id is_duty_free_paid is_testers_stock
    is_damaged_stock capacity uom_id>uom remarks allow_reservation default_bin
  `,
    { shared: true },
  ),
  in_complete_item: table(
    `
    unique_string excel_date temp_excel_date data_from sno division_id section_id item_category_id
    item_type_id item_classification_id only_code hs_code_id hs_code_desc brand color packagingunit
    itemname barcode imagelink attributelist[] uom_details[] uom_convertion_details[]
  `,
    { shared: true },
  ),
  po_excel_upload: table(
    'item_mstr_id>item name po_qty due_date rate unique_string excel_id similar_unique_string',
    { body: 'po_excel_correct_items', by: 'active excel_id' },
  ),
}
