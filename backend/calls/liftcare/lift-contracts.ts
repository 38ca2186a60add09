import type { Calls } from '../../engine/call'
import { bulk } from '../../mechanisms/bulk'
import { replaceSet } from '../../mechanisms/sets'

/** Calls that save a whole set of rows of a contract. */
export const liftContractCalls: Calls = {
  'POST multipleInsert/AmcDateSplit': replaceSet('amc_date_split', ['contract_id']),
  'POST multipleInsert/visitFrequency': replaceSet('visit_frequency', ['contract_id']),
  'POST multipleInsert/Cancellation_details': bulk('cancellation_details'),
}
