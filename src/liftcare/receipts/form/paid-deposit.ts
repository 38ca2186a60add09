import { partlySaved } from '@/kit/requests/partly-saved'
import { ifListed } from '@/kit/requests/rejections'
import { isBlank, sameValues } from '@/kit/values/ids'
import { sumOf } from '@/kit/values/money'
import { readListedDeposit, readOnlyDeposit } from '../../contracts/list/deposit-list'
import { changePending, readDepositOf } from './deposit'
import { readReceipt } from './stored-receipt'

async function findPaid(id: number, read: () => ReturnType<typeof readReceipt>) {
  const { deposit_flag, cont_id, amount_booked } = (await read()).receipt
  if (!deposit_flag) return
  // The list of deposits only names the latest receipt of each.
  const deposit = (await readDepositOf(id)) ?? (cont_id ? await readOnlyDeposit(cont_id) : undefined)
  return deposit && { deposit, amount: Number(amount_booked) }
}

/**
 * Loads the deposit that a receipt pays, and returns a function that makes its amount due again. That runs
 * after the receipt was rejected, and does nothing if the server has already changed the deposit.
 */
export async function readPaidDeposit(receipt: number, read = () => readReceipt(receipt)) {
  const paid = await ifListed(findPaid(receipt, read))
  return async () => {
    if (paid)
      await changeDue(paid).catch(
        partlySaved('The receipt is rejected, but its deposit still shows the old amount.'),
      )
  }
}

/** Like `readPaidDeposit`, for a receipt that the bank has paid after all: its amount is deducted again. */
export async function readRepaidDeposit(receipt: number) {
  const paid = await ifListed(findPaid(receipt, () => readReceipt(receipt)))
  return async () => {
    // Without a pending amount, nothing has become due again.
    if (paid && !isBlank(paid.deposit.pending_amount))
      await changeDue({ ...paid, amount: -paid.amount }).catch(
        partlySaved('The receipt is paid, but its deposit still shows the old amount.'),
      )
  }
}

async function changeDue({ deposit, amount }: NonNullable<Awaited<ReturnType<typeof findPaid>>>) {
  const { deposit_id, pending_amount } = deposit
  // If this fails, it is unknown whether the server has changed the deposit, so a retry has to find out.
  const now = await readListedDeposit({ deposit_no_id: [deposit_id] })
  if (now && sameValues(now, deposit, 'receipt_id', 'pending_amount'))
    await changePending(deposit_id, sumOf([pending_amount, amount]))
}
