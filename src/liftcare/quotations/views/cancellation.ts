import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import { now } from '@/kit/values/dates'
import { unlessOvertaken } from '../../schedules/records/overtaken'
import { resumable } from '@/kit/requests/chain'
import { refreshed } from '@/kit/requests/shared-record'
import { readQuotationRecord, type QuotationRecord } from '../stored-quotation'

const CANCELLED = 'Quotation Cancelled'

/**
 * Returns a function that cancels a whole quotation. Its lifts can then be quoted again, except those in force under
 * the contracts that it was to renew or merge: these keep their status, even if the server resets all lifts.
 */
export function cancellationOf(quotation: QuotationRecord, reason: () => string | null) {
  const { id, lift_ids, merger_contract_ids, renewal_contract_ids } = quotation
  const follows = Boolean(merger_contract_ids?.length || renewal_contract_ids?.length)
  async function readLive() {
    // Loaded only now, because most quotations are only viewed.
    const { readLiftSummaries } = await import('../write/quoted-lifts')
    return (await readLiftSummaries(lift_ids))
      .filter(({ status }) => status === 'Live')
      .map((lift) => lift.id)
  }
  let live: number[] = []
  return resumable([
    unlessOvertaken(quotation, () => readQuotationRecord(id)),
    {
      failure: 'The quotation was not cancelled.',
      run: async () => void (live = follows ? await refreshed(live, readLive) : []),
    },
    {
      failure: 'The quotation was not cancelled.',
      sends: reason,
      isStored: async () => (await readQuotationRecord(id)).status === CANCELLED,
      run: (reason_for_cancellation) =>
        $api.put(path`quotation_details/${id}`, {
          quotation_details: {
            status: CANCELLED,
            cancelled_by: session.number('USER_ID'),
            cancelled_on: now(),
            reason_for_cancellation,
          },
        }),
    },
    {
      failure: 'The quotation is cancelled, but its lifts cannot be quoted again yet.',
      run: () => $api.get('/updateLiftStatus/onCancellation', { params: { quotation_id: id } }),
    },
    {
      failure: 'The quotation is cancelled, but lifts under contract are no longer "Live".',
      async run() {
        const kept = live.length ? await refreshed<number[]>([], readLive) : []
        const lift_params = live
          .filter((lift) => !kept.includes(lift))
          .map((lift) => ({ id: lift, status: 'Live' }))
        if (lift_params.length) await $api.put('/multiple_update_lift', { lift_params })
      },
    },
  ]).press
}

/** The reasons for cancelling a lift, and the status that the lift gets. */
export const CANCELLATION_REASONS = { LSD: 'LSD', MOD: 'MOD', LOST: 'Cancelled', CANCEL: 'Cancelled' }

export interface LeavingLift {
  lift_id: number
  cancellation_reason: keyof typeof CANCELLATION_REASONS | null
}

/** Returns a function that removes lifts from a quotation. If none are left, the quotation is cancelled. */
export function liftCancellationOf(quotation: QuotationRecord, lifts: () => readonly LeavingLift[]) {
  const { id } = quotation
  const leaving = () =>
    lifts().flatMap(({ lift_id, cancellation_reason: reason }) =>
      reason ? [{ id: lift_id, status: CANCELLATION_REASONS[reason] }] : [],
    )
  const staying = () => lifts().flatMap((lift) => (lift.cancellation_reason ? [] : [lift.lift_id]))
  return resumable([
    unlessOvertaken(quotation, () => readQuotationRecord(id)),
    {
      failure: 'No lift was cancelled.',
      sends: leaving,
      run: (sent) => $api.put('/lift_status_update', { lifts: sent }),
    },
    {
      failure: 'The lifts have their new status, but are still in the quotation.',
      sends: staying,
      run: (lift_ids) =>
        (lift_ids as number[]).length
          ? $api.put(path`/quotation_lift_update/${id}`, { quotation_lift_update: { lift_ids } })
          : $api.put(path`/quotation_status_update/${id}`, {
              quotation_status_update: { status: CANCELLED },
            }),
    },
  ]).press
}
