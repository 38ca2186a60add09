import { answerOr } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { readNameOf } from '../../customers/approved-customers'
import { readAttributeGroups, readStoredGroups, type AttributeGroup } from './attributes'
import { formOf, readLift, type Lift, type LiftFields } from './lift'
import { readSpareGroups, scopeFields, spareGroups, unlistedSpares, type ScopeOfWork } from './spares'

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

/**
 * Returns the name of a lift's customer. The server may not send it with the lift, and the user's list of
 * customers lacks those of other teams.
 */
const customerNameOf = async ({ customer_name, customer_id }: Lift) =>
  customer_name || answerOr('Could not be loaded', async () => (await readNameOf(customer_id)) ?? undefined)

export async function storedLift(id: Id): Promise<LiftStart> {
  const stored = await readLift(id)
  const { scope_of_work } = stored
  // A response without `spare_set` does not mean that the lift has no spares. Null counts as an empty list.
  const isUnknown = stored.spare_set === undefined || scope_of_work === undefined
  const spare_set = stored.spare_set ?? []
  const [groups, attributes, customer_name] = await Promise.all([
    readSpareGroups(spare_set),
    readStoredGroups(stored),
    customerNameOf(stored),
  ])
  return {
    stored: { ...stored, customer_name },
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
