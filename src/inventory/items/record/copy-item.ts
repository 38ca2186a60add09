import type { Id } from '@/kit/values/ids'
import type { UnitKind } from '../units'
import { fieldsOf, type ItemFields } from './item'
import type { ItemModel } from './use-item'
import { readAttributes } from './use-attributes'
import { readUnits } from './use-units'
import { readItem } from './write-item'

/** Fields that are copied from another item. Bar codes, picture and warehouse are not. */
const COPIED = [
  'spare_group_master_id',
  'spare_parts_master_id',
  'item_category_id',
  'item_type_id',
  'item_classification_id',
  'hs_code_id',
  'hs_code_desc',
  'only_code',
  'brand',
  'colors',
  'packaging_unit',
  'name',
] as const satisfies readonly (keyof ItemFields)[]

/** Loads everything that is copied from an item: its fields, units and attributes. */
export async function readCopy(id: Id) {
  const [stored, { rows, conversions }, attributes] = await Promise.all([
    readItem(id),
    readUnits(id),
    readAttributes(id),
  ])
  const of = (kind: UnitKind) => rows.filter(({ type }) => type === kind)
  const fields = fieldsOf(stored)
  return {
    fields: Object.fromEntries(COPIED.map((field) => [field, fields[field]])) as Partial<ItemFields>,
    units: {
      count_uom_dtls_arr: of('Counting UOM'),
      selling_uom_dtls_arr: of('Selling UOM'),
      purchase_uom_dtls_arr: of('Purchase UOM'),
      item_uom_factors_array: conversions,
    },
    item_attr_array: attributes.map(({ id: attribute_type_id, attribute_list_id, attribute_text }) => ({
      attribute_type_id,
      attribute_list_id,
      attribute_text,
    })),
  }
}

/** Fills in a new item with the copied values. */
export async function takeCopy(item: ItemModel, id: Id, copy: Awaited<ReturnType<typeof readCopy>>) {
  Object.assign(item.form, copy.fields, { copy_item_id: id })
  item.parts?.units.copY_uom_item_dataSet(copy.units)
  item.parts?.attributes.copY_attr_item_dataSet(copy)
  await item.levels.takeOver()
}
