import type { Step } from '@/kit/requests/chain'
import { FinalError } from '@/kit/requests/save-failure'
import type { LiftEntry } from '../lift-entry'
import type { PaymentChoice } from '../payments'
import type { Schedule } from './use-schedule'

// Checks of quotations and contracts. Functions named "…Fault" return a message, or "" if all is well.

export const NO_PERIODS = 'Please select Amc date for all lifts'

/** Checks that all lifts end on the same day. */
export function endFault(lifts: readonly LiftEntry[]): string {
  const ends = new Set(lifts.map(({ total_end_date: day }) => day?.slice(0, 10) ?? ''))
  if (!lifts.length || ends.has('')) return NO_PERIODS
  return ends.size > 1 ? 'Amc end dates are different' : ''
}

/**
 * Checks that each period has a renewal type, and that all lifts end on the same day. `incomplete` is the
 * page's own message for missing entries.
 */
export const periodFault =
  (incomplete: string) =>
  (lifts: readonly LiftEntry[]): string => {
    const planned = lifts.filter(({ amc_dataset }) => amc_dataset.length)
    const isComplete = ({ total_end_date, amc_dataset }: LiftEntry) =>
      total_end_date && amc_dataset.every(({ renewal_type_id: type }) => type)
    return planned.every(isComplete) ? endFault(planned) : incomplete
  }

/** Checks that the payment frequency, the payment term and the tax are chosen. */
export const paymentFault = ({ payment_frequency, payment_term_id, tax_mstr_id }: PaymentChoice) =>
  payment_frequency && payment_term_id && tax_mstr_id ? '' : 'please Select Payment Schedule'

/** Checks the payment choices if there is something to pay. */
export const costFault = ({ total_basic_value, payment }: Priced) =>
  total_basic_value > 0 ? paymentFault(payment) : ''

type Priced = Pick<Schedule, 'total_basic_value' | 'payment'>

/** Stops a submission that has a fault. A retry checks again, because the entries may have changed since. */
const unlessFaulty = (faultOf: () => string): Step => ({
  failure: 'Nothing was saved.',
  sends: faultOf,
  run() {
    const fault = faultOf()
    if (fault) throw new FinalError(fault)
  },
})

/** Stops a submission if there is something to pay, but the payment has not been chosen. */
export const paymentAgreed = (schedule: Priced) => unlessFaulty(() => costFault(schedule))

/** Stops a submission if the maintenance periods of a lift have no end yet. */
export const allPlanned = (schedule: { lifts: readonly LiftEntry[] }) =>
  unlessFaulty(() => (schedule.lifts.some(({ total_end_date: day }) => !day) ? endFault(schedule.lifts) : ''))
