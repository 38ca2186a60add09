import { partlySaved } from '@/kit/requests/partly-saved'
import { answerOr, refreshed } from '@/kit/requests/shared-record'
import { sameValues } from '@/kit/values/ids'
import { sumOf } from '@/kit/values/money'
import { readListedDeposit } from '../../contracts/list/deposit-list'
import { changePending, readDepositOf } from './deposit'
import { readReceipt } from './stored-receipt'

async function findPaid(id: number) {
  const { deposit_flag, amount_booked } = (await readReceipt(id)).receipt
  const deposit = deposit_flag ? await readDepositOf(id) : undefined
  return deposit && { deposit, amount_booked }
}

/**
 * Loads the deposit that a receipt pays, and returns a function that makes its amount due again. That runs after the
 * receipt was rejected, and does nothing if the server has already changed the deposit.
 */
export async function readPaidDeposit(receipt: number) {
  const paid = await answerOr(undefined, () => findPaid(receipt))
  return async () => {
    if (!paid) return
    const { deposit, amount_booked } = paid
    const { deposit_id, pending_amount } = deposit
    const now = await refreshed(deposit, () => readListedDeposit({ deposit_no_id: [deposit_id] }))
    if (!sameValues(now, deposit, 'receipt_id', 'pending_amount')) return
    await changePending(deposit_id, sumOf([pending_amount, amount_booked])).catch(
      partlySaved('The receipt is rejected, but its deposit still shows the old amount.'),
    )
  }
}
