import type { Calls } from '../../engine/call'
import { replaceSet } from '../../mechanisms/sets'

/** Rows that a contract or a receipt owns as a whole. */
export const liftContractCalls: Calls = {
  'POST multipleInsert/AmcDateSplit': replaceSet('amc_date_split', ['contract_id']),
  'POST multipleInsert/visitFrequency': replaceSet('visit_frequency', ['contract_id']),
  'POST multipleInsert/Cancellation_details': replaceSet('cancellation_details', ['contract_id']),
  'POST multi_insert_lift_allocation_receipt': replaceSet('receipt_lift_allocation', ['receipt_id']),
  'POST multipleInsert/liftAllocationReceipt': replaceSet('receipt_lift_allocation', ['receipt_id']),
}
