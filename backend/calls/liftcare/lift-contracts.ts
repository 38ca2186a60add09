import type { Calls } from '../../engine/call'
import { replaceSet } from '../../mechanisms/sets'

/** Calls that replace a whole set of rows of a contract. */
export const liftContractCalls: Calls = {
  'POST multipleInsert/AmcDateSplit': replaceSet('amc_date_split', ['contract_id']),
  'POST multipleInsert/visitFrequency': replaceSet('visit_frequency', ['contract_id']),
  'POST multipleInsert/Cancellation_details': replaceSet('cancellation_details', ['contract_id']),
}
