import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { toIds } from '../../engine/values'
import { liftDues } from './dues'

/** Ids of the payments that a bill covers. Those it leaves out (`leftOut`) are not billed again either. */
export const billed = (bill: object) => toIds((bill as Row).contract_payment_detail_id)
export const leftOut = (bill: object) => toIds((bill as Row).c_pmt_dtl_id_less)

const paymentsOf = (records: Records, bill: Row) =>
  [...billed(bill), ...leftOut(bill)].flatMap((id) => records.get('contract_payment_details', id) ?? [])

/** Marks these days of a contract as billed or not billed. */
export function flagDays(
  records: Records,
  contract: unknown,
  days: ReadonlySet<unknown>,
  bill_flag: boolean,
) {
  for (const row of records.holding('contract_consolidate_payment', 'contract_detail_id', contract))
    if (days.has(row.payment_date)) records.update('contract_consolidate_payment', row.id, { bill_flag })
}

/** Marks the payments of a new bill as billed. */
export function takePayments(records: Records, bill: Row) {
  for (const { id } of paymentsOf(records, bill))
    records.update('contract_payment_details', id, { bill_id: bill.id })
}

/** Makes days of a contract available for billing again, after their bill was rejected. */
export function freeDays(records: Records, contract: unknown, days: ReadonlySet<unknown>) {
  for (const { id } of liftDues(records, contract, days))
    records.update('contract_payment_details', id, { bill_id: null })
  flagDays(records, contract, days, false)
}
