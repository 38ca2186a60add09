import { readActiveRecords } from '@/frame/requests/record-list'
import { $api } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { sameId, toIds, type Id } from '@/kit/values/ids'

/** Something that the tenant records of its lifts, with what is entered for this one. */
export interface Attribute {
  id: Id
  name: string
  field_type: string | null
  mandatory_flag?: boolean | null
  lookup_group_id: Id | null
  /** What is chosen from, where it is a list. */
  attribute_set: { id: Id; lookup_name: string }[]
  input_value: Id | null
}

interface Group {
  id: Id
  name: string
  drive_type?: unknown
}

export interface AttributeGroup {
  id: Id
  group_name: string
  /** The drive types for which it is asked. */
  drive_type: Id[]
  attributes: Attribute[]
}

/** An answer as the lift holds it. */
export interface StoredAttribute {
  attribute_lookup_type_id: Id
  attribute_lookup_group_id: Id | null
  name: string
  field_type: string | null
  value_text: string | null
  value_des: Id | null
  attribute_set?: Attribute['attribute_set']
}

const isList = ({ field_type }: { field_type: string | null }) => field_type === 'List'

export const attributeGroups = (
  groups: readonly Group[],
  attributes: readonly Attribute[],
): AttributeGroup[] =>
  groups.map(({ id, name, drive_type }) => ({
    id,
    group_name: name,
    drive_type: toIds(drive_type),
    attributes: attributes.filter(({ lookup_group_id }) => sameId(lookup_group_id, id)),
  }))

export const storedAttribute = (stored: StoredAttribute): Attribute => ({
  id: stored.attribute_lookup_type_id,
  name: stored.name,
  field_type: stored.field_type,
  lookup_group_id: stored.attribute_lookup_group_id,
  attribute_set: stored.attribute_set ?? [],
  input_value: isList(stored) ? stored.value_des : stored.value_text,
})

/** The groups that are asked for lifts of a drive type. */
export const groupsOfDrive = (groups: readonly AttributeGroup[], drive: Id | null) =>
  groups.filter(({ drive_type }) => drive_type.some((id) => sameId(id, drive)))

/** What is entered, by the ids of the attributes. */
export type Answers = Record<string, Id | null>

export const answersOf = (attributes: readonly Attribute[]): Answers =>
  Object.fromEntries(attributes.map(({ id, input_value }) => [id, input_value]))

/** All answers as they are written, those of groups that are not shown included. */
export const attributeRows = (
  groups: readonly Pick<AttributeGroup, 'attributes'>[],
  lift_id: Id,
  answers: Answers,
) =>
  groups.flatMap(({ attributes }) =>
    attributes.map((attribute) => ({
      field_type: attribute.field_type,
      value_text: isList(attribute) ? null : answers[attribute.id],
      value_des: isList(attribute) ? answers[attribute.id] : null,
      lift_id,
      attribute_lookup_type_id: attribute.id,
      active: true,
    })),
  )

/** What a new lift is asked. */
export async function readAttributeGroups(): Promise<AttributeGroup[]> {
  const [attributes, groups] = await Promise.all([
    readActiveRecords<Attribute>('get_attribute_lookup_and_type', $api),
    readActiveRecords<Group>('attribute_lookup_group', $api),
  ])
  return attributeGroups(
    groups,
    attributes.map((attribute) => ({ ...attribute, input_value: null })),
  )
}

/** What is recorded of a stored lift; groups of which it holds nothing are left out. */
export async function readStoredGroups(answers: readonly StoredAttribute[]): Promise<AttributeGroup[]> {
  const [groups, types] = await Promise.all([
    readActiveRecords<Group>('attribute_lookup_group', $api),
    // The lift opens without them as well; then nothing is mandatory.
    readActiveRecords<Attribute>('get_attribute_lookup_and_type', $api).catch((error) => {
      logFailure('Mandatory attributes', error)
      return []
    }),
  ])
  const attributes = answers
    .map(storedAttribute)
    .map((attribute) => ({
      ...attribute,
      mandatory_flag: types.find(({ id }) => sameId(id, attribute.id))?.mandatory_flag,
    }))
  return attributeGroups(groups, attributes).filter((group) => group.attributes.length)
}
