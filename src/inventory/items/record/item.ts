import type { Id } from '@/kit/values/ids'
import type { Creator } from '../creator'
import type { Labels } from './labels'

/** The fields of an item itself. Units, attributes and storage places are kept separately. */
export interface ItemFields {
  spare_group_master_id: Id | null
  spare_parts_master_id: Id | null
  item_category_id: Id | null
  item_type_id: Id | null
  item_classification_id: Id | null
  hs_code_id: Id | null
  hs_code_desc: string | null
  /** Built from the codes of the levels, and also saved as `item_code`. */
  only_code: string | null
  name: string | null
  brand: string | null
  colors: string | null
  packaging_unit: string | null
  ware_house_id: Id | null
  vendor_bar_code: string | null
  /** The picture's original file name. `image_url` is the name under which it is saved. */
  image_name: string | null
  image_url: string | null
  is_content_ltr: boolean
  ltr_content_ratio: string | number | null
  bar_code: string | null
  /** The following fields are for materials only. */
  material_id: Id | null
  material_item_id: Id | null
  copy_item_id: Id | null
  package_flag: boolean
}

export type StoredItem = ItemFields & {
  id: Id
  active?: boolean
  item_code?: string | null
  approved_status?: string | null
  reason_of_hold?: string | null
  reason_for_rejection?: string | null
}

export const emptyItem = (): ItemFields => ({
  spare_group_master_id: null,
  spare_parts_master_id: null,
  item_category_id: null,
  item_type_id: null,
  item_classification_id: null,
  hs_code_id: null,
  hs_code_desc: '',
  only_code: '',
  name: '',
  brand: '',
  colors: '',
  packaging_unit: '',
  ware_house_id: null,
  vendor_bar_code: '',
  image_name: null,
  image_url: null,
  is_content_ltr: false,
  ltr_content_ratio: 1,
  bar_code: '',
  material_id: null,
  material_item_id: null,
  copy_item_id: null,
  package_flag: false,
})

const FIELDS = Object.keys(emptyItem()) as (keyof ItemFields)[]

/** Returns the form fields of a saved item. Some items have only an `item_code`. */
export function fieldsOf(stored: StoredItem): ItemFields {
  const item = { ...stored, only_code: stored.only_code || stored.item_code }
  return Object.fromEntries(FIELDS.map((field) => [field, item[field] ?? null])) as unknown as ItemFields
}

/** Returns the fields that are saved for every item. */
export const itemBody = (item: ItemFields) => ({
  spare_group_master_id: item.spare_group_master_id,
  spare_parts_master_id: item.spare_parts_master_id,
  item_category_id: item.item_category_id,
  item_type_id: item.item_type_id,
  item_classification_id: item.item_classification_id,
  name: item.name,
  hs_code_id: item.hs_code_id,
  hs_code_desc: item.hs_code_desc,
  brand: item.brand,
  colors: item.colors,
  packaging_unit: item.packaging_unit,
  ware_house_id: item.ware_house_id,
  only_code: item.only_code,
  item_code: item.only_code,
  image_name: item.image_name,
  image_url: item.image_url,
  vendor_bar_code: item.vendor_bar_code,
  // Old items may have none. A lone minus sign is saved as 0.
  ltr_content_ratio: item.ltr_content_ratio === null ? null : Number(item.ltr_content_ratio) || 0,
  is_content_ltr: item.is_content_ltr,
})

/** Returns the request that checks whether another item has the same bar codes or the same details. */
export const clashQuestion = (item: ItemFields, vendorCodes: readonly string[], id: Id | null) => ({
  division_id: item.spare_group_master_id,
  section_id: item.spare_parts_master_id,
  item_category_id: item.item_category_id,
  item_type_id: item.item_type_id,
  item_classification_id: item.item_classification_id,
  brand: item.brand || '~~nodata~~',
  colors: item.colors || '~~nodata~~',
  packaging_unit: item.packaging_unit || '~~nodata~~',
  only_code: 'no_only_code',
  vendor_bar_code: item.vendor_bar_code || '~~nodata~~',
  bar_code: item.bar_code ?? '',
  add_edit: id ? 'Edit' : 'Add',
  mstr_id: id ?? 0,
  vendorarr_set: vendorCodes,
})

const CLASHES = {
  barcode_cnt: 'Bar Code Already Exist',
  item_combination_cnt: 'Item Combination Already Exist',
  vendor_bar_code_product: 'Vendor Bar Code Already Exist',
}

/** Returns the message for the first clash, or "" if there is none. */
export function clashIn(
  counts: Partial<Record<keyof typeof CLASHES, number | string>>,
  { brand, colors, packaging }: Labels,
): string {
  const [first] = Object.entries(CLASHES).filter(([name]) => Number(Reflect.get(counts, name)) > 0)
  if (first?.[0] !== 'item_combination_cnt') return first?.[1] ?? ''
  // A different name is not enough.
  return `${first[1]}. Change "${brand}", "${colors}" or "${packaging}".`
}

/** Returns the fields that say who created an item, and when. */
export const creation = ({ userId, now }: Creator) => ({ created_by: userId, created_date: now })
