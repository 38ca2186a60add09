import { sameId } from '@/kit/values/ids'
import { readQuotedLifts } from '../../quotations/write/quoted-lifts'
import type { LiftEntry } from '../../schedules/lift-entry'
import { withVisitsInSpan } from '../../schedules/visits'
import type { LoadedContract } from '../stored-contract'

const lacksRows = ({ amc_dataset, visit_schedule }: LiftEntry) =>
  !amc_dataset.length || !visit_schedule.length

/** A contract whose first save broke off lacks rows; its lifts begin with those of the page on which it was made. */
export async function withMissingRows(contract: LoadedContract) {
  const { record, lifts } = contract
  const isWhole = record.status !== 'Contract Incomplete' || !lifts.some(lacksRows)
  if (isWhole) return { ...contract, isWhole }
  const planned = await readQuotedLifts(record.lift_ids)
  const whole = lifts.map((lift) => {
    const first = lacksRows(lift) && planned.find(({ lift_id }) => sameId(lift_id, lift.lift_id))
    if (!first) return lift
    const amc_dataset = lift.amc_dataset.length ? lift.amc_dataset : first.amc_dataset
    return lift.visit_schedule.length
      ? { ...lift, amc_dataset }
      : withVisitsInSpan({ ...lift, amc_dataset, visit_schedule: first.visit_schedule })
  })
  return { ...contract, lifts: whole, isWhole }
}
