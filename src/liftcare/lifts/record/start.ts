import { readAttributeGroups, readStoredGroups, type AttributeGroup } from './attributes'
import { formOf, readLift, type Lift, type LiftFields } from './lift'
import { readSpareGroups, scopeFields, spareGroups, unlistedSpares, type ScopeOfWork } from './spares'
import type { Id } from '@/kit/values/ids'

/** The data with which the form of a lift opens. */
export interface LiftStart {
  /** The saved lift; undefined for a new one. */
  stored?: Lift
  form: LiftFields
  scope: ScopeOfWork
  attributes: AttributeGroup[]
}

export const newLift = async (given: Partial<LiftFields>): Promise<LiftStart> => ({
  form: formOf(given),
  scope: { ...scopeFields(), groups: [], unlisted: [], isUnknown: false },
  attributes: await readAttributeGroups(),
})

export async function storedLift(id: Id): Promise<LiftStart> {
  const stored = await readLift(id)
  const { scope_of_work } = stored
  // A response without `spare_set` does not mean that the lift has no spares. Null counts as an empty list.
  const isUnknown = stored.spare_set === undefined || scope_of_work === undefined
  const spare_set = stored.spare_set ?? []
  const [groups, attributes] = await Promise.all([readSpareGroups(spare_set), readStoredGroups(stored)])
  return {
    stored,
    form: formOf(stored),
    scope: {
      ...scopeFields(scope_of_work),
      groups: isUnknown ? [] : spareGroups(groups, spare_set),
      unlisted: unlistedSpares(groups, spare_set),
      isUnknown,
    },
    attributes,
  }
}
