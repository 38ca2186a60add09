import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError, ExplainedError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import {
  depositRow,
  isReceiptDue,
  readListedDeposit,
  type StoredDeposit,
} from '../../contracts/list/deposit-list'
import { pendingDeposit, type Amount } from '../bills/bill'

/** The deposit that a receipt pays. */
export interface PaidDeposit {
  id: Id
  full: Amount
  pending: Amount
}

/** Throws if the deposit has changed since the page was opened, usually through another receipt. */
export async function checkDeposit({ id, full, pending }: PaidDeposit) {
  const look = async () => [await readListedDeposit({ deposit_no_id: [id] })]
  const [now] = await refreshed<(StoredDeposit | undefined)[]>([], look)
  if (!now || !sameId(now.deposit_id, id)) return
  const isSame =
    hundredths(now.pending_amount) === hundredths(pending) &&
    hundredths(depositRow(now).amount) === hundredths(full)
  if (!isSame || !isReceiptDue(now))
    throw new FinalError(
      'Another receipt for this deposit has been booked in the meantime. Open it again from the list of deposits.',
    )
}

/** Throws if an amount is more than what is still due on the deposit. */
export function needWithin(left: Amount, amount: Amount) {
  if (hundredths(amount) > hundredths(left))
    throw new ExplainedError(`Only ${fixtwo_Values_amt(left)} of this deposit is still due.`)
}

/** Returns what is due on a deposit before a receipt is booked. */
export const leftOf = ({ full, pending }: PaidDeposit) => (isBlank(pending) ? full : pending)

const failure = 'The receipt is saved, but its deposit still shows the old amount.'

export const changePending = (id: Id, pending_amount: number) =>
  $api.put(path`/update_deposit_data/${id}`, { deposits: { pending_amount } })

/** Deducts a new receipt from what is still due on its deposit. */
export const payDeposit = ({ id, full, pending }: PaidDeposit, amount: () => Amount): Step => ({
  failure,
  binds: true,
  run() {
    const left = pendingDeposit(full, pending, amount())
    return isBlank(left) || changePending(id, left!)
  },
})

/** Loads the deposit whose latest receipt this is. Returns undefined if the deposit has a later one. */
export async function readDepositOf(receipt: Id) {
  const deposit = await readListedDeposit({ receipt_id: [receipt] })
  return sameId(deposit?.receipt_id, receipt) ? deposit : undefined
}

type Pending = Pick<StoredDeposit, 'deposit_id' | 'pending_amount'>

/** Returns what was due before the receipt was booked. */
const leftBefore = ({ pending_amount }: Pending, booked: Amount) =>
  (hundredths(pending_amount) + hundredths(booked)) / 100

/** Runs before the latest receipt of a deposit is corrected, and stops if the new amount is too high. */
export const withinDeposit = (deposit: Pending, booked: Amount, amount: () => Amount): Step => ({
  failure: 'Nothing was decided.',
  sends: amount,
  run: (paid) => needWithin(leftBefore(deposit, booked), paid as Amount),
})

/** Corrects what is still due on a deposit after the amount of its latest receipt was corrected. */
export function correctDeposit(deposit: Pending, booked: Amount, amount: () => Amount): Step {
  let isCorrected = false
  return {
    failure,
    sends: () => hundredths(amount()),
    run(paid) {
      isCorrected ||= paid !== hundredths(booked)
      const left = hundredths(leftBefore(deposit, booked)) - Number(paid)
      return isCorrected && changePending(deposit.deposit_id, left / 100)
    },
  }
}
