import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { isSameDay } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import type { LiftShare } from '../bills/bill'
import { readContractBills } from './open-bills'

/** Whether these shares are already saved, judging by what the first lift still owes. */
async function areStored(contract: Id, shares: readonly LiftShare[]) {
  const { answer } = await readContractBills(contract)
  const lifts = (answer.billing_set ?? answer.data ?? []).flatMap(
    ({ lift_set, lift_wise_dataset }) => lift_set ?? lift_wise_dataset ?? [],
  )
  return shares.slice(0, 1).some(({ lift_id, payment_date, total_amount, receipt_allocation_amount }) => {
    const lift = lifts.find(
      (one) => sameId(one.lift_id, lift_id) && isSameDay(one.payment_date, payment_date),
    )
    const left = hundredths(total_amount) - hundredths(receipt_allocation_amount)
    return lift && hundredths(lift.total_value) <= left
  })
}

interface Sharing {
  failure: string
  address: string
  receipt: () => number
  contract: () => Id | null
  /** Returns null while the receipt still needs an approval. */
  shares(): readonly LiftShare[] | null
}

/** Saves which part of a receipt pays for each lift, once for each receipt. */
export const shareOut = ({ failure, address, receipt, contract, shares }: Sharing): Step => ({
  failure,
  binds: true,
  sends: shares,
  isStored: async (sent) => areStored(contract()!, (sent as LiftShare[] | null) ?? []),
  run: (receipt_lift_allocation) =>
    receipt_lift_allocation && $api.post(address, { receipt_lift_allocation, receipt_id: receipt() }),
})
