import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { secondLook } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import {
  depositRow,
  isReceiptDue,
  readListedDeposit,
  type StoredDeposit,
} from '../../contracts/list/deposit-list'
import { pendingDeposit, type Amount } from '../bills/bill'

/** The deposit that a receipt pays, when it pays one. */
export interface PaidDeposit {
  id: Id
  full: Amount
  pending: Amount
}

/** A page that was left open, or opened once more, does not know what else has been paid of its deposit. */
export async function checkDeposit({ id, full, pending }: PaidDeposit) {
  const look = async () => [await readListedDeposit({ deposit_no_id: [id] })]
  const [now] = await secondLook<(StoredDeposit | undefined)[]>([], look)
  if (!now || !sameId(now.deposit_id, id)) return
  const isSame =
    hundredths(now.pending_amount) === hundredths(pending) &&
    hundredths(depositRow(now).amount) === hundredths(full)
  if (!isSame || !isReceiptDue(now))
    throw new FinalError(
      'Another receipt of this deposit has been booked meanwhile. Open it again from the list of deposits.',
    )
}

const failure = 'The receipt is saved, but its deposit still shows the old amount.'

const changePending = (id: Id, pending_amount: number) =>
  $api.put(path`/update_deposit_data/${id}`, { deposits: { pending_amount } })

/** Takes a new receipt off what is still to come of its deposit. */
export const payDeposit = ({ id, full, pending }: PaidDeposit, amount: () => Amount): Step => ({
  failure,
  binds: true,
  run() {
    const left = pendingDeposit(full, pending, amount())
    return isBlank(left) || changePending(id, left!)
  },
})

/** The deposit whose last receipt this is: only then is it known what a correction leaves of it. */
export async function readDepositOf(receipt: Id) {
  const deposit = await readListedDeposit({ receipt_id: [receipt] })
  return sameId(deposit?.receipt_id, receipt) ? deposit : undefined
}

/** Does the same once the amount of that receipt is corrected. */
export function correctDeposit(
  { deposit_id, pending_amount }: Pick<StoredDeposit, 'deposit_id' | 'pending_amount'>,
  booked: Amount,
  amount: () => Amount,
): Step {
  let isCorrected = false
  return {
    failure,
    sends: () => hundredths(amount()),
    run(paid) {
      isCorrected ||= paid !== hundredths(booked)
      const before = hundredths(pending_amount) + hundredths(booked)
      return isCorrected && changePending(deposit_id, (before - Number(paid)) / 100)
    },
  }
}
