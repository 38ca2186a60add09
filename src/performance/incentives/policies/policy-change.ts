import type { Policy } from './policy-row'
import type { PolicyType } from './policy-types'

/** What the list of policies hands to the dialogs that change them. */
export interface PolicyChange {
  selected_incentive: Policy[]
  /** The type to change to; the own one for new slabs, none where only values change. */
  change_type_of_policy: PolicyType | ''
  /** The type of the rows. */
  type: PolicyType
}
