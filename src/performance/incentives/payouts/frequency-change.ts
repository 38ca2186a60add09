import type { Id } from '@/kit/values/ids'
import type { PayoutGroup } from './group-payouts'
import type { PayFrequency } from './periods'

/** What the lists of frequencies hand to the dialogs that change them. */
export interface FrequencyChange<Group extends PayoutGroup> {
  frequency_selected: Group[]
  /** The incentives that are paid. */
  incentive_id: Id[]
  /** The frequency to change to; none where only the days change. */
  change_type_of_frequency: PayFrequency | ''
  /** The frequency of the rows. */
  type: PayFrequency
}

/** What is said to the page that has opened a dialog about frequencies. */
export interface FrequencyAnswer {
  type: PayFrequency
  confirmation_dialog: true
  message: string
}
