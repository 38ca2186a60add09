import { readActiveRecords } from '@/frame/requests/record-list'
import { $api } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { ifListed } from '@/kit/requests/rejections'
import { sameId, toIds, type Id } from '@/kit/values/ids'

/** An attribute that the organisation records for its lifts, with the value for this lift. */
export interface Attribute {
  id: Id
  name: string
  field_type: string | null
  mandatory_flag?: boolean | null
  lookup_group_id: Id | null
  /** The options, if the attribute is chosen from a list. */
  attribute_set: { id: Id; lookup_name: string }[]
  input_value: Id | null
  /** Whether the server has sent the attribute with the lift. It is then shown for any drive type. */
  isOfLift?: boolean
}

interface Group {
  id: Id
  name: string
  drive_type?: unknown
}

export interface AttributeGroup {
  id: Id
  group_name: string
  /** The drive types that the group is meant for. */
  drive_type: Id[]
  attributes: Attribute[]
}

/** An answer as the server sends it with the lift. */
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
  isOfLift: true,
})

/** Returns the groups for lifts with the given drive type. */
export const groupsOfDrive = (groups: readonly AttributeGroup[], drive: Id | null) =>
  groups.filter(({ drive_type }) => drive_type.some((id) => sameId(id, drive)))

/** Returns the attributes that the server has sent with a lift, and the others for the given drive type. */
export const groupsOfLift = (groups: readonly AttributeGroup[], drive: Id | null): AttributeGroup[] =>
  groups
    .map((group) =>
      groupsOfDrive([group], drive).length
        ? group
        : { ...group, attributes: group.attributes.filter(({ isOfLift }) => isOfLift) },
    )
    .filter(({ attributes }) => attributes.length)

/** The entered values, by the ids of the attributes. */
export type Answers = Record<string, Id | null>

export const answersOf = (attributes: readonly Attribute[]): Answers =>
  Object.fromEntries(attributes.map(({ id, input_value }) => [id, input_value]))

/** Returns all answers as they are saved, including those of hidden groups. */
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

/** Returns the active records of a table, or none if the server rejects the request. No lift needs attributes. */
const readIfListed = async <Row>(table: string) => (await ifListed(readActiveRecords<Row>(table, $api))) ?? []

/** Loads the attributes for a new lift. */
export async function readAttributeGroups(): Promise<AttributeGroup[]> {
  const [attributes, groups] = await Promise.all([
    readIfListed<Attribute>('get_attribute_lookup_and_type'),
    readIfListed<Group>('attribute_lookup_group'),
  ])
  return attributeGroups(
    groups,
    attributes.map((attribute) => ({ ...attribute, input_value: null })),
  )
}

/**
 * Loads the attributes of a saved lift: those that the server sends with it, and all others, because the user
 * may choose another drive type. Returns none if the answers are missing from the response.
 */
export async function readStoredGroups({
  job_history_set: answers,
}: {
  job_history_set?: StoredAttribute[] | null
}): Promise<AttributeGroup[]> {
  if (answers === undefined) return []
  const [groups, types] = await Promise.all([
    readIfListed<Group>('attribute_lookup_group'),
    // The lift can be opened without these. Then only answers are shown, and none is mandatory.
    readActiveRecords<Attribute>('get_attribute_lookup_and_type', $api).catch((error) => {
      logFailure('Mandatory attributes', error)
      return []
    }),
  ])
  const answered = (answers ?? [])
    .map(storedAttribute)
    .map((attribute) => ({
      ...attribute,
      mandatory_flag: types.find(({ id }) => sameId(id, attribute.id))?.mandatory_flag,
    }))
  const others = types
    .filter(({ id }) => !answered.some((attribute) => sameId(attribute.id, id)))
    .map((attribute) => ({ ...attribute, input_value: null }))
  return attributeGroups(groups, [...answered, ...others])
}
