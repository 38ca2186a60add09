import { isAxiosError } from 'axios'
import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { runChain } from '@/kit/requests/chain'
import { logFailure } from '@/kit/requests/log'
import { wasRejected } from '@/kit/requests/rejections'
import { withReason } from '@/kit/requests/save-failure'
import { sumOf } from '@/kit/values/money'
import { today } from '@/kit/values/dates'
import type { LiftEntry } from '../../schedules/lift-entry'

/** Returns what each lift owes at the start: its instalments until today, each added to those before it. */
export const openingOutstanding = (lifts: readonly LiftEntry[], contract_id: number, day = today()) =>
  lifts.flatMap(({ lift_id, payment_table_dataset }) => {
    let owed = 0
    return payment_table_dataset
      .filter(({ payment_date }) => payment_date && payment_date <= day)
      .map(({ payment_date, total_value }) => {
        const before = owed
        owed = sumOf([before, total_value])
        return {
          lift_id,
          contract_id,
          payment_date,
          old_outstanding: String(before),
          scheduled: total_value,
          received: '0',
          inadvance: '0',
          accured: '0',
          new_outstanding: String(owed),
        }
      })
  })

/** Discards what the lifts owe under an earlier contract or schedule. */
export const dropOutstanding = (lifts: readonly Pick<LiftEntry, 'lift_id'>[]) =>
  $api.put('update_outstanding', { lift_ids: lifts.map(({ lift_id }) => lift_id) })

export const writeOutstanding = (id: number, lifts: readonly LiftEntry[]) =>
  $api.post('multipleInsert/liftOutstanding_edit', {
    lift_outstanding_bulk: openingOutstanding(lifts, id),
    contract_detail_id: id,
  })

/**
 * Updates outstanding amounts. An error response only shows a warning, so that the contract can still be submitted
 * or decided on. Unless the server has rejected the request, the warning offers to try again, because nothing else
 * would save these amounts later. Rethrows network errors and timeouts.
 */
export async function orWarn(update: () => Promise<unknown>): Promise<void> {
  const failure = 'The outstanding amounts of the lifts were not updated.'
  try {
    await update()
  } catch (error) {
    if (!isAxiosError(error) || !error.response) throw error
    logFailure(failure, error)
    const again = { name: 'Try again', run: () => void runChain([{ failure, run: update }]) }
    global_push_toast('warning', withReason(failure, error), wasRejected(error) ? undefined : again)
  }
}
