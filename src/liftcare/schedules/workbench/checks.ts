import type { Step } from '@/kit/requests/chain'
import { FinalError } from '@/kit/requests/save-failure'
import type { LiftEntry } from '../lift-entry'
import type { PaymentChoice } from '../payments'
import type { Schedule } from './use-schedule'

/** What the lifts of a quotation or contract must have in common; empty when they have. */

/** They end on the same day. */
export function endFault(lifts: readonly LiftEntry[]): string {
  const ends = new Set(lifts.map(({ total_end_date: day }) => day?.slice(0, 10) ?? ''))
  if (!lifts.length || ends.has('')) return 'Please select Amc date for all lifts'
  return ends.size > 1 ? 'Amc end dates are different' : ''
}

/** Each period has a renewal type as well; every page words that its own way. */
export const periodFault =
  (incomplete: string) =>
  (lifts: readonly LiftEntry[]): string => {
    const planned = lifts.filter(({ amc_dataset }) => amc_dataset.length)
    const isComplete = ({ total_end_date, amc_dataset }: LiftEntry) =>
      total_end_date && amc_dataset.every(({ renewal_type_id: type }) => type)
    return planned.every(isComplete) ? endFault(planned) : incomplete
  }

/** How it is paid: all of it is chosen. */
export const paymentFault = ({ payment_frequency, payment_term_id, tax_mstr_id }: PaymentChoice) =>
  payment_frequency && payment_term_id && tax_mstr_id ? '' : 'please Select Payment Schedule'

/** The same where there is something to pay. */
export const costFault = ({ total_basic_value, payment }: Priced) =>
  total_basic_value > 0 ? paymentFault(payment) : ''

type Priced = Pick<Schedule, 'total_basic_value' | 'payment'>

/** Goes before a submission. One that has stopped goes on with what is entered by then, so that is looked at as well. */
const unlessFaulty = (faultOf: () => string): Step => ({
  failure: 'Nothing was saved.',
  sends: faultOf,
  run() {
    const fault = faultOf()
    if (fault) throw new FinalError(fault)
  },
})

/** Nobody approves what costs something and is never paid. */
export const paymentAgreed = (schedule: Priced) => unlessFaulty(() => costFault(schedule))

/** Nobody approves lifts for which nothing is planned yet. */
export const allPlanned = (schedule: { lifts: readonly LiftEntry[] }) =>
  unlessFaulty(() => (schedule.lifts.some(({ total_end_date: day }) => !day) ? endFault(schedule.lifts) : ''))
