import type { Calls } from '../engine/call'
import { replaceSet } from '../mechanisms/sets'
import { replaceVersion } from '../mechanisms/versions'

/** Rows that a contract, a lift or a receipt owns as a whole. */
export const liftContractCalls: Calls = {
  'POST multipleInsert/AmcPeriod': replaceVersion('amc_period', 'quotation_detail_id', 'Quotation'),
  'POST multipleInsert/VisitSchedule': replaceVersion(
    'quotation_visit_schedule',
    'quotation_detail_id',
    'Quotation',
  ),
  'POST multipleInsertConsolidate': replaceVersion('consolidate_payment', 'quotation_detail_id', 'Quotation'),
  'POST multipleInsert/AmcDateSplit': replaceSet('amc_date_split', ['contract_id']),
  'POST multipleInsert/Cancellation_details': replaceSet('cancellation_details', ['contract_id']),
  'POST multipleInsert/liftOutstanding': replaceSet('lift_outstanding', ['contract_id']),
  'POST multipleInsert/liftOutstanding_edit': replaceSet(
    'lift_outstanding',
    ['contract_id'],
    'contract_detail_id',
  ),
  'POST multi_insert_lift_allocation_receipt': replaceSet('receipt_lift_allocation', ['receipt_id']),
  'POST multipleInsert/liftAllocationReceipt': replaceSet('receipt_lift_allocation', ['receipt_id']),
}
