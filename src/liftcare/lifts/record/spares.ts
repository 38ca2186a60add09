import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { isBlank, sameId, type Id } from '@/kit/values/ids'

/** A spare part that a lift carries, or that belongs to a policy. */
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
  /** Whether the policy includes it. */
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
  /** Spares of groups that are no longer in use: they are not shown, and stay. */
  unlisted: Spare[]
  /** Nobody has told what the lift carries. */
  isUnknown: boolean
}

/** The scope of work of a stored lift, which may have none yet. */
export const scopeFields = (
  stored: { [Field in keyof ScopeFields]: ScopeFields[Field] | null } | null = null,
) => ({
  customer_grade_id: stored?.customer_grade_id ?? null,
  policy_id: stored?.policy_id ?? null,
  ref_no: stored?.ref_no ?? '',
})

/** Every group with its own spares, also one without any. */
export const spareGroups = (groups: readonly Group[], spares: readonly Spare[]): SpareGroup[] =>
  groups.map(({ id, group_name }) => ({
    id,
    group_name,
    spare_set: spares.filter(({ spare_group_id }) => sameId(spare_group_id, id)),
  }))

/** Those that stand in none of the groups. */
export const unlistedSpares = (groups: readonly Group[], spares: readonly Spare[]) =>
  spares.filter(({ spare_group_id }) => !groups.some(({ id }) => sameId(id, spare_group_id)))

/** A spare part as the user adds it to a group. */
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

/** What tells the spares of a lift apart. */
export const spareEntries = (spares: readonly Spare[]) =>
  spares.map(({ policy_id, spare_flag, spare_group_id, spare_id }) => ({
    policy_id,
    spare_flag,
    spare_group_id,
    spare_parts_id: spare_id,
  }))

/** The spares of a lift as they are written. */
export const spareRows = (
  spares: ReturnType<typeof spareEntries>,
  lift_id: Id,
  cust_code: string | null | undefined,
) => spares.map((spare) => ({ customer_no: cust_code || null, entity_id: 1, ...spare, lift_id }))

export const readSpareGroups = async () =>
  listOf<Group>(await $api.get('spare_group_master', { params: { active: true } }))

/** What a policy includes for lifts of a drive type and a category; nothing before all three are chosen. */
export async function readPolicySpares(params: {
  policy_id: Id | null
  drive_type_id: Id | null
  lift_category_id: Id | null
}): Promise<Spare[]> {
  if (Object.values(params).some(isBlank)) return []
  return listOf<Spare>(await $api.get('/getSpare/byPolicy', { params }))
}
