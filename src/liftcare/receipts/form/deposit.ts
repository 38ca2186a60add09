import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError, TellingError } from '@/kit/requests/save-failure'
import { secondLook } from '@/kit/requests/shared-record'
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
      'Another receipt for this deposit has been booked in the meantime. Open it again from the list of deposits.',
    )
}

/** Nobody pays more than what is still to come. */
export function needWithin(left: Amount, amount: Amount) {
  if (hundredths(amount) > hundredths(left))
    throw new TellingError(`Only ${fixtwo_Values_amt(left)} of this deposit is still due.`)
}

/** What is to come of a deposit before a receipt is booked. */
export const leftOf = ({ full, pending }: PaidDeposit) => (isBlank(pending) ? full : pending)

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

type Pending = Pick<StoredDeposit, 'deposit_id' | 'pending_amount'>

/** What was to come before that receipt was booked. */
const leftBefore = ({ pending_amount }: Pending, booked: Amount) =>
  (hundredths(pending_amount) + hundredths(booked)) / 100

/** Goes before such a receipt is corrected. */
export const withinDeposit = (deposit: Pending, booked: Amount, amount: () => Amount): Step => ({
  failure: 'Nothing was decided.',
  sends: amount,
  run: (paid) => needWithin(leftBefore(deposit, booked), paid as Amount),
})

/** Does the same once the amount of that receipt is corrected. */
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
