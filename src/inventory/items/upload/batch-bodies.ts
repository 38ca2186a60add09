/*
 * Builds what is sent to the server when a batch of workbook items is saved, in two stages. An
 * item is first described by itself and carries its workbook number along as `seq_no`. Its
 * attributes, units and conversions need the id of the saved item, so they can be built only once
 * the ids are known by that number. Nothing here sends a request or changes an item.
 */
import type { Id } from '@/kit/values/ids'
import type { Creator } from '../creator'
import { conversionBodies, unitBodies, type UnitKind } from '../units'
import { pictureFileName, type BatchItem } from './batch-item'

/** Returns an item as it is saved together with others. The response refers to it by `seq_no`. */
export const itemBody = (item: BatchItem, { userId, now }: Creator) => ({
  seq_no: item.sno,
  only_code: item.only_code,
  item_code: item.only_code,
  image_name: pictureFileName(item.imagelink),
  image_url: pictureFileName(item.imagelink),
  division_id: item.division_id,
  section_id: item.section_id,
  item_category_id: item.item_category_id,
  item_type_id: item.item_type_id,
  item_classification_id: item.item_classification_id,
  hs_code_id: item.hs_code_id,
  hs_code_desc: item.hs_code_desc,
  name: item.itemname,
  brand: item.brand,
  colors: item.color,
  packaging_unit: item.packagingunit,
  bar_code: item.barcode,
  vendor_bar_code: item.barcode,
  created_by: userId,
  created_date: now,
})

export type ItemBody = ReturnType<typeof itemBody>

/** The id of each saved item, by its number in the workbook. */
export type StoredIds = ReadonlyMap<string, Id>

/** Returns the attributes, units and conversions of the items that were saved. */
export function partBodies(items: readonly BatchItem[], ids: StoredIds, creator: Creator) {
  const stored = items.flatMap((item) => {
    const id = ids.get(item.sno)
    // An item without an id adds nothing to the three lists below, so a batch that was saved in
    // part gets no details that point nowhere. With items 1, 2 and 3 and ids for 1 and 3, two
    // pairs remain. Comparing with undefined keeps an id of 0.
    return id === undefined ? [] : { item, id }
  })
  // Each list is flat across all items, so every entry has to carry the id of its own item.
  return {
    attributes: stored.flatMap(({ item, id }) =>
      item.attributelist.map((entry) => ({
        field_type: entry.field_type,
        attribute_type_id: entry.attribute_type_id,
        attribute_list_id: entry.attribute_list_id,
        attribute_text: entry.attribute_text,
        warranty_from_period: entry.warranty_from_period,
        warranty_to_period: entry.warranty_to_period,
        item_mstr_id: id,
        created_by: creator.userId,
      })),
    ),
    units: stored.flatMap(({ item, id }) =>
      unitBodies(
        item.uom_details.map(({ type_id, uom_id }) => ({ type: type_id as UnitKind, uom_id })),
        id,
        creator,
      ),
    ),
    conversions: stored.flatMap(({ item, id }) =>
      conversionBodies(
        item.uom_convertion_details.map(({ from_uom_id, to_uom_id, Factors }) => ({
          from_uom_id,
          to_uom_id,
          factors: Factors,
        })),
        id,
        creator,
      ),
    ),
  }
}
