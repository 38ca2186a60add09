import { partlySaved } from '@/kit/requests/partly-saved'
import { answerOr } from '@/kit/requests/shared-record'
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
    if (paid)
      await giveBack(paid).catch(
        partlySaved('The receipt is rejected, but its deposit still shows the old amount.'),
      )
  }
}

async function giveBack({ deposit, amount_booked }: NonNullable<Awaited<ReturnType<typeof findPaid>>>) {
  const { deposit_id, pending_amount } = deposit
  // If this fails, it is unknown whether the server has changed the deposit, so a retry has to find out.
  const now = await readListedDeposit({ deposit_no_id: [deposit_id] })
  if (now && sameValues(now, deposit, 'receipt_id', 'pending_amount'))
    await changePending(deposit_id, sumOf([pending_amount, amount_booked]))
}
