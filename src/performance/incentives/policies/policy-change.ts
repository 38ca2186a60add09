import type { Policy } from './policy-row'
import type { PolicyType } from './policy-types'

/** What the list of policies passes to the dialogs that change them. */
export interface PolicyChange {
  selected_incentive: Policy[]
  /** The new type. This is the current type if only the slabs change, and "" if only fixed values change. */
  change_type_of_policy: PolicyType | ''
  /** The current type of the selected policies. */
  type: PolicyType
}
