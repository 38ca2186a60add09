import type { Id } from '@/kit/values/ids'
import type { PayoutGroup } from './group-payouts'
import type { PayFrequency } from './periods'

/** What a list of frequencies passes to the dialog that changes them. */
export interface FrequencyChange<Group extends PayoutGroup> {
  frequency_selected: Group[]
  /** The incentives of the selected payees. */
  incentive_id: Id[]
  /** The new frequency, or "" if only the dates change. */
  change_type_of_frequency: PayFrequency | ''
  /** The current frequency of the selected payees. */
  type: PayFrequency
}

/** What a frequency dialog returns to the page that opened it. */
export interface FrequencyAnswer {
  type: PayFrequency
  confirmation_dialog: true
  message: string
}
