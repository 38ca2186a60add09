import { isAxiosError } from 'axios'
import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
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
 * Waits until outstanding amounts are updated. An error response only shows a warning, so that the contract can
 * still be submitted or decided on. Rethrows network errors and timeouts.
 */
export async function orWarn(updating: unknown): Promise<void> {
  try {
    await updating
  } catch (error) {
    if (!isAxiosError(error) || !error.response) throw error
    const failure = 'The outstanding amounts of the lifts were not updated.'
    logFailure(failure, error)
    global_push_toast('warning', withReason(failure, error))
  }
}
