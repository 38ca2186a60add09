/*
 * Moves a deposit back to its last receipt that still counts, and adds the rejected amount to what
 * is pending.
 */
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'

/** Restores what is due on a deposit after one of its receipts was rejected. */
export function giveBackDeposit(records: Records, { id, amt, deposit_id }: Row) {
  const deposit = records.get('deposits', deposit_id)
  if (!deposit) return
  const others = records.holding('receipt', 'deposit_id', deposit.id).filter((row) => row.id !== id)
  const last = others.findLast(({ status }) => status !== 'Rejected')
  const full = Number(deposit.deposit_type_flag ? deposit.sd_amount : deposit.emd_amount)
  const pending = Number(deposit.pending_amount ?? 0) + Number(amt)
  // The sum is capped: with 300 pending of 1000, a rejected 900 gives 1000. Without another
  // receipt, both fields become null.
  records.update('deposits', deposit.id, {
    receipt_id: last?.id ?? null,
    pending_amount: last ? Math.min(pending, full) : null,
  })
}
