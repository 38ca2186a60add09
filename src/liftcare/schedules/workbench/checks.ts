import type { Step } from '@/kit/requests/chain'
import { FinalError } from '@/kit/requests/save-failure'
import type { LiftEntry } from '../lift-entry'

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

/** Goes before a submission: nobody approves lifts for which nothing is planned yet. */
export const allPlanned = (schedule: { lifts: readonly LiftEntry[] }): Step => ({
  failure: 'Nothing is saved.',
  run() {
    if (schedule.lifts.some(({ total_end_date: day }) => !day)) throw new FinalError(endFault(schedule.lifts))
  },
})
