import type { Id } from '@/kit/values/ids'
import type { Attribute } from '../attributes'
import type { UnitKind } from '../units'

/** The fields of an item that hold its five levels, from the widest to the narrowest. */
export const LEVEL_IDS = [
  'division_id',
  'section_id',
  'item_category_id',
  'item_type_id',
  'item_classification_id',
] as const

export type LevelId = (typeof LEVEL_IDS)[number]

/** The value of an item's attribute in a workbook. */
export interface AttributeEntry {
  item_sno: string
  attribute_type_id: Id
  attr_lookup_type_description: string
  field_type: Attribute['field_type']
  attribute_list_id: Id | null
  attribute_text: string | null
  /** Options of a list, for correcting the value. */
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

/** An item from a workbook with all its details. The server returns rejected items in the same form. */
export interface BatchItem extends Record<LevelId, Id | null> {
  /** The item's number in the workbook, by which its units are found. */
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

/** Joins the codes of all levels. Returns null if one is missing. */
export const joinedCode = (codes: readonly (string | null | undefined)[]): string | null =>
  codes.every(Boolean) ? codes.join('') : null

const NO_LINK = ['', 'null', '__NULL__']

/** Whether a cell is empty or contains a word for "nothing". */
export const saysNothing = (text: string | null | undefined) => NO_LINK.includes(text ?? '')

/** Returns the name under which the picture of a link is saved. */
export function pictureFileName(link: string | null): string {
  if (saysNothing(link)) return ''
  const name = link!.slice(link!.lastIndexOf('/') + 1)
  // Links that end with a version have four characters after the question mark.
  return (name.indexOf('?') > 0 ? name.slice(0, -5) : name).replaceAll('%20', ' ')
}

/** Whether the link is a web address, so that its picture can be shown. */
export const isPictureLink = (link: string | null): link is string => /^https?:\/\/./i.test(link ?? '')
