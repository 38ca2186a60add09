import { $api } from '@/frame/requests/http'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { ifListed } from '@/kit/requests/rejections'
import { groupByFirst } from '@/kit/values/groups'
import { isBlank, sameId, type Id } from '@/kit/values/ids'

/** A spare part of a lift or of a policy. */
export interface Spare {
  id?: Id | null
  active?: boolean
  entity_id?: number
  policy_id: Id | null
  policy_name?: string | null
  spare_group_id: Id
  spare_group_name?: string | null
  spare_id: Id
  spare_name: string
  /** "Exist" if the policy includes the spare, "Additional" if not. */
  spare_flag: string | null
}

interface Group {
  id: Id
  group_name: string
}

export interface SpareGroup extends Group {
  spare_set: Spare[]
}

interface ScopeFields {
  customer_grade_id: Id | null
  policy_id: Id | null
  ref_no: string
}

export interface ScopeOfWork extends ScopeFields {
  groups: SpareGroup[]
  /** Spares of groups that are no longer in use. They are not shown, but kept. */
  unlisted: Spare[]
  /** Whether the server did not send the spares or the scope of work of the lift. */
  isUnknown: boolean
}

/** Returns the fields of a saved scope of work. They are empty if the lift has none yet. */
export const scopeFields = (
  stored: { [Field in keyof ScopeFields]: ScopeFields[Field] | null } | null = null,
) => ({
  customer_grade_id: stored?.customer_grade_id ?? null,
  policy_id: stored?.policy_id ?? null,
  ref_no: stored?.ref_no ?? '',
})

/** Returns all groups with their spares, including empty groups. */
export const spareGroups = (groups: readonly Group[], spares: readonly Spare[]): SpareGroup[] =>
  groups.map(({ id, group_name }) => ({
    id,
    group_name,
    spare_set: spares.filter(({ spare_group_id }) => sameId(spare_group_id, id)),
  }))

/** Returns the spares that belong to none of the groups. */
export const unlistedSpares = (groups: readonly Group[], spares: readonly Spare[]) =>
  spares.filter(({ spare_group_id }) => !groups.some(({ id }) => sameId(id, spare_group_id)))

const isAmong =
  (spares: readonly Spare[]) =>
  ({ spare_id }: Spare) =>
    spares.some((one) => sameId(one.spare_id, spare_id))

/** How the spares of a lift differ from those that its policy includes, because users have changed them. */
export interface SpareChanges {
  added: Spare[]
  removed: Spare[]
}

/**
 * Compares the spares of a lift with those that its policy includes. Keeps the `earlier` changes still made.
 */
export const changesByHand = (
  own: readonly Spare[],
  included: readonly Spare[],
  earlier: SpareChanges = { added: [], removed: [] },
): SpareChanges => ({
  added: own.filter(
    (spare) => isAmong(earlier.added)(spare) || (spare.spare_flag !== 'Exist' && !isAmong(included)(spare)),
  ),
  removed: [...earlier.removed, ...included].filter((spare) => !isAmong(own)(spare)),
})

/** Returns the spares that a policy includes, with the changes that users have made. */
export const withChanges = (included: readonly Spare[], { added, removed }: SpareChanges): Spare[] => [
  ...included.filter((spare) => !isAmong(removed)(spare)),
  ...added
    .filter((spare) => !isAmong(included)(spare))
    .map((spare) => ({ ...spare, spare_flag: 'Additional' })),
]

/** Returns a spare for a part that the user adds to a group. */
export const pickedSpare = (
  part: { id: Id; spare_parts_name: string },
  group: Group,
  policy: { id: Id; ptype: string } | undefined,
  included: readonly Spare[],
): Spare => ({
  active: true,
  entity_id: 1,
  id: null,
  policy_id: policy?.id ?? null,
  policy_name: policy?.ptype ?? null,
  spare_group_name: group.group_name,
  spare_id: part.id,
  spare_name: part.spare_parts_name,
  spare_group_id: group.id,
  spare_flag: included.some(({ spare_id }) => sameId(spare_id, part.id)) ? 'Exist' : 'Additional',
})

/** Returns the fields that identify the spares of a lift. */
export const spareEntries = (spares: readonly Spare[]) =>
  spares.map(({ policy_id, spare_flag, spare_group_id, spare_id }) => ({
    policy_id,
    spare_flag,
    spare_group_id,
    spare_parts_id: spare_id,
  }))

/** Returns the spares of a lift as they are saved. */
export const spareRows = (
  spares: ReturnType<typeof spareEntries>,
  lift_id: Id,
  cust_code: string | null | undefined,
) => spares.map((spare) => ({ customer_no: cust_code || null, entity_id: 1, ...spare, lift_id }))

/**
 * Loads the spare groups in use. If the server rejects the request, returns the groups of the given spares.
 */
export async function readSpareGroups(spares: readonly Spare[]): Promise<Group[]> {
  const answer = await ifListed($api.get('spare_group_master', { params: { active: true } }))
  if (answer) return listOf<Group>(answer)
  return groupByFirst(spares, ({ spare_group_id }) => spare_group_id).map(([spare]) => ({
    id: spare!.spare_group_id,
    group_name: spare!.spare_group_name ?? '',
  }))
}

/** Loads the spares of a policy for a drive type and category. Returns none until all three are chosen. */
export async function readPolicySpares(params: {
  policy_id: Id | null
  drive_type_id: Id | null
  lift_category_id: Id | null
}): Promise<Spare[]> {
  if (Object.values(params).some(isBlank)) return []
  return rowsOrNone<Spare>($api.get('/getSpare/byPolicy', { params }))
}
