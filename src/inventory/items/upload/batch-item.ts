import type { Id } from '@/kit/values/ids'
import type { Attribute } from '../attributes'
import type { UnitKind } from '../units'

/** The five levels of an item, the widest first, under the names by which an item keeps their ids. */
export const LEVEL_IDS = [
  'division_id',
  'section_id',
  'item_category_id',
  'item_type_id',
  'item_classification_id',
] as const

export type LevelId = (typeof LEVEL_IDS)[number]

/** What a workbook says of an attribute of an item. */
export interface AttributeEntry {
  item_sno: string
  attribute_type_id: Id
  attr_lookup_type_description: string
  field_type: Attribute['field_type']
  attribute_list_id: Id | null
  attribute_text: string | null
  /** The entries of a list, to choose another one when the item is corrected. */
  fillter_arr: Attribute['attribute_lookup_dataset']
  list_value: string | null
  warranty_from_period: string | null
  warranty_to_period: string | null
}

export interface UnitEntry {
  ItemSno: string
  Type: string | null
  Uom: string | null
  type_id: UnitKind | null
  uom_id: Id | null
}

export interface ConversionEntry {
  ItemSno: string
  FromUom: string | null
  ToUom: string | null
  Factors: string | number | null
  from_uom_id: Id | null
  to_uom_id: Id | null
}

/** An item out of a workbook, with all that belongs to it. So the back end keeps those that were refused. */
export interface BatchItem extends Record<LevelId, Id | null> {
  /** Its number in the workbook, by which its units are found. */
  sno: string
  only_code: string | null
  hs_code_id: Id | null
  hs_code_desc: string | null
  brand: string | null
  color: string | null
  packagingunit: string | null
  itemname: string | null
  barcode: string | null
  imagelink: string | null
  attributelist: AttributeEntry[]
  uom_details: UnitEntry[]
  uom_convertion_details: ConversionEntry[]
}

/** The code of an item: that of each level, or none while one is missing. */
export const joinedCode = (codes: readonly (string | null | undefined)[]): string | null =>
  codes.every(Boolean) ? codes.join('') : null

const NO_LINK = ['', 'null', '__NULL__']

/** Whether a cell says that there is nothing. */
export const saysNothing = (text: string | null | undefined) => NO_LINK.includes(text ?? '')

/** The name under which the picture behind a link is stored. */
export function pictureFileName(link: string | null): string {
  if (saysNothing(link)) return ''
  const name = link!.slice(link!.lastIndexOf('/') + 1)
  // Links that end with a version have four characters behind the question mark.
  return (name.indexOf('?') > 0 ? name.slice(0, -5) : name).replaceAll('%20', ' ')
}

/** Whether there is a picture to be fetched. */
export const isPictureLink = (link: string | null): link is string => /^https?:\/\/./i.test(link ?? '')
