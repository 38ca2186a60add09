import type { LiftEntry } from '../../schedules/lift-entry'
import { blankPeriod } from '../../schedules/periods'
import { withMissingVisits } from '../../schedules/stored'
import { withDaysAsPlanned } from '../../schedules/visits'
import type { LoadedContract } from '../stored-contract'

const withPeriods = (lift: LiftEntry): LiftEntry =>
  lift.amc_dataset.length ? lift : { ...lift, amc_dataset: [blankPeriod(null)] }

const hasDays = ({ visit_schedule }: LiftEntry) =>
  visit_schedule.some(({ frequency_dates }) => frequency_dates.length)

/**
 * Returns a contract with all the rows it needs, and which of them are not saved yet, because the page of a
 * draft may have been closed too early. It is unknown whether the visits of a draft were planned, so they are
 * planned again.
 */
export async function withMissingRows(contract: LoadedContract) {
  const { record, answer, lifts: stored } = contract
  if (record.status !== 'Contract Incomplete')
    return { ...contract, isLoaded: true, lacksVisits: false, lacksPlan: false }
  const begun = stored.map(withPeriods).map(withDaysAsPlanned)
  const lifts = await withMissingVisits(begun)
  return {
    ...contract,
    lifts: [...lifts],
    isLoaded: answer.amc_period.length > 0 && stored.every(({ amc_dataset }) => amc_dataset.length),
    lacksVisits: lifts !== begun,
    lacksPlan: lifts.some(hasDays),
  }
}
