import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Creator } from './creator'

/** What a tenant wants to know of its items, beside what every item has. */

/** A kind of attribute, with what an item has of it. */
export interface Attribute {
  id: Id
  name: string
  description: string | null
  field_type: 'List' | 'Text' | 'Integer' | 'Yes/No'
  /** Hidden ones are stored all the same. */
  is_display: boolean
  attribute_lookup_dataset: { id: Id; name: string }[]
  attribute_list_id: Id | null
  attribute_text: string | number | null
}

/** What an item, stored or copied, has of an attribute. */
export type AttributeValue = Pick<Attribute, 'attribute_list_id' | 'attribute_text'> & {
  attribute_type_id: Id
}

const TRACKING = 'Should Expiry be Tracked'
/** It follows from the category of the item. */
export const isShelfLife = ({ name }: Pick<Attribute, 'name'>) => name === 'Shelf Life (in Days)'

/** Expiry is tracked unless somebody has said otherwise; a new item has nothing that anybody has said. */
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

/** With the shelf life of the item's category, in days; none takes the old one away. */
export const withShelfLife = (attributes: readonly Attribute[], days: Attribute['attribute_text']) =>
  withText(attributes, 'Shelf Life', days)

const MEASURES = ['Length', 'Breadth', 'Height']

/** Length by breadth by height, as far as the tenant asks for them; undefined when it asks for none. */
function areaOf(attributes: readonly Attribute[]): Attribute['attribute_text'] | undefined {
  const values = MEASURES.flatMap((measure) => {
    const found = attributes.find(({ description }) => description === measure)
    return found ? [isBlank(found.attribute_text) ? 1 : found.attribute_text] : []
  })
  // A single measure keeps the form in which it was typed.
  if (values.length <= 1) return values[0]
  const area = values.reduce<number>((product, value) => product * Number(value), 1)
  return Number.isNaN(area) ? null : Number(area.toPrecision(12))
}

/** Once a measure has changed, the area follows. */
export function withArea(attributes: readonly Attribute[]): Attribute[] {
  const area = areaOf(attributes)
  return area === undefined ? [...attributes] : withText(attributes, 'Sqft', area)
}

/** Takes over the values of another item; attributes that it says nothing of keep theirs. */
export const copiedAttributes = (attributes: readonly Attribute[], values: readonly AttributeValue[]) =>
  attributes.map((one) => {
    const value = values.find(({ attribute_type_id }) => sameId(attribute_type_id, one.id))
    if (!value) return one
    const { attribute_list_id, attribute_text } = value
    return { ...one, attribute_list_id, attribute_text }
  })

/** The values as they are stored for an item, hidden ones too. */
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
