import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Creator } from './creator'

// Attributes are additional fields that a tenant defines for its items.

/** An attribute, with the value that an item has for it. */
export interface Attribute {
  id: Id
  name: string
  description: string | null
  field_type: 'List' | 'Text' | 'Integer' | 'Yes/No'
  /** Whether the attribute is shown. Hidden ones are saved too. */
  is_display: boolean
  attribute_lookup_dataset: { id: Id; name: string }[]
  attribute_list_id: Id | null
  attribute_text: string | number | null
}

/** The value of an attribute in a saved or copied item. */
export type AttributeValue = Pick<Attribute, 'attribute_list_id' | 'attribute_text'> & {
  attribute_type_id: Id
}

const TRACKING = 'Should Expiry be Tracked'
/** Whether this is the shelf life, which follows from the item's category. */
export const isShelfLife = ({ name }: Pick<Attribute, 'name'>) => name === 'Shelf Life (in Days)'

/** Turns on expiry tracking, unless a saved item already has a value for it. */
export const withTracking = (attributes: readonly Attribute[], isStored: boolean): Attribute[] =>
  attributes.map((one) =>
    one.name === TRACKING && !(isStored && !isBlank(one.attribute_text))
      ? { ...one, attribute_text: 'Yes' }
      : one,
  )

const withText = (
  attributes: readonly Attribute[],
  described: string,
  attribute_text: Attribute['attribute_text'],
) => {
  const found = attributes.find(({ description }) => description === described)
  return attributes.map((one) => (one === found ? { ...one, attribute_text } : one))
}

/** Sets the shelf life of the item's category, in days. Null clears the old one. */
export const withShelfLife = (attributes: readonly Attribute[], days: Attribute['attribute_text']) =>
  withText(attributes, 'Shelf Life', days)

const MEASURES = ['Length', 'Breadth', 'Height']
/** Whether the area depends on this attribute. */
export const isMeasure = ({ description }: Pick<Attribute, 'description'>) =>
  MEASURES.includes(description ?? '')

/** Multiplies those of length, breadth and height that the tenant uses. Undefined if it uses none. */
function areaOf(attributes: readonly Attribute[]): Attribute['attribute_text'] | undefined {
  const values = MEASURES.flatMap((measure) => {
    const found = attributes.find(({ description }) => description === measure)
    return found ? [isBlank(found.attribute_text) ? 1 : found.attribute_text] : []
  })
  // A single measure is returned as it was typed.
  if (values.length <= 1) return values[0]
  const area = values.reduce<number>((product, value) => product * Number(value), 1)
  return Number.isNaN(area) ? null : Number(area.toPrecision(12))
}

/** Calculates the area again after a measure has changed. */
export function withArea(attributes: readonly Attribute[]): Attribute[] {
  const area = areaOf(attributes)
  return area === undefined ? [...attributes] : withText(attributes, 'Sqft', area)
}

/** Copies the attribute values of another item. Attributes that it has no value for stay as they are. */
export const copiedAttributes = (attributes: readonly Attribute[], values: readonly AttributeValue[]) =>
  attributes.map((one) => {
    const value = values.find(({ attribute_type_id }) => sameId(attribute_type_id, one.id))
    if (!value) return one
    const { attribute_list_id, attribute_text } = value
    return { ...one, attribute_list_id, attribute_text }
  })

/** Returns the attribute values to save for an item, including the hidden ones. */
export const attributeBodies = (
  attributes: readonly Attribute[],
  item_mstr_id: Id | null,
  { userId }: Creator,
) =>
  attributes.map(({ id, field_type, attribute_list_id, attribute_text }) => ({
    created_by: Number(userId),
    item_mstr_id,
    field_type,
    attribute_list_id,
    attribute_text: String(attribute_text ?? ''),
    attribute_type_id: id,
  }))
