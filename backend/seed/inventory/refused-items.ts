/*
 * Copies the classification of one existing item into three upload rows, puts a different fault in
 * each and stores them as incomplete items. Items and units must already be stored.
 */
import { addDays, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder } from '../rows'

/** Adds the rejected items of an upload: no section, no bar code, and a bar code in use. */
export function seedRefusedItems(records: Records) {
  const moment = toMoment(addDays(records.now, -1))
  // The template needs a truthy only_code; with no such item, reading its fields below throws.
  const like = records.all('item').find(({ only_code }) => only_code)!
  const [unit] = records.all('uom')
  // Each fault is spread last into its row, so null replaces the copied section_id and only_code
  // in the first one, and the third takes the template's own bar code.
  const faults = [
    { color: 'N-1', barcode: 'N-100', section_id: null, only_code: null },
    { color: 'N-2', barcode: null },
    { color: 'N-3', barcode: like.bar_code },
  ]
  const rows = faults.map((fault, index) => {
    const ItemSno = String(index + 1)
    return {
      unique_string: 'sample-upload',
      data_from: 'Excel Upload',
      sno: ItemSno,
      excel_date: moment.slice(0, 10),
      temp_excel_date: moment,
      division_id: like.spare_group_master_id,
      section_id: like.spare_parts_master_id,
      item_category_id: like.item_category_id,
      item_type_id: like.item_type_id,
      item_classification_id: like.item_classification_id,
      only_code: like.only_code,
      hs_code_id: like.hs_code_id,
      hs_code_desc: like.hs_code_desc,
      brand: 'Nilgiri',
      packagingunit: 'Piece',
      itemname: `Nilgiri/${fault.color}/Piece`,
      imagelink: null,
      attributelist: [],
      uom_convertion_details: [],
      uom_details: [
        { ItemSno, Type: 'Selling UOM', Uom: unit!.name, type_id: 'Selling UOM', uom_id: unit!.id },
      ],
      ...fault,
    }
  })
  adder(records)('in_complete_item', rows)
}
