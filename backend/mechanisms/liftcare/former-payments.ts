import type { Call } from '../../engine/call'
import type { Row, Rows } from '../../engine/table'
import { toId } from '../../engine/values'
import { CONTRACT, setsIn } from './agreements'

const former = (records: Rows, { id }: Row, version: number) =>
  records.where('former_payments', { contract_id: id, version })[0]

/** Saves the payments of each version of a contract, because lifts that leave it take theirs with them. */
export function keepFormerPayments(call: Call, contract: Row) {
  const { records } = call
  for (let version = 1; version <= (toId(contract.version) ?? 1); version++) {
    if (former(records, contract, version)) continue
    const { payment_schedule, payment_details, consolidate_payment } = setsIn(
      call,
      CONTRACT,
      contract,
      version,
    )
    const sets = { payment_schedule, payment_details, consolidate_payment }
    records.insert('former_payments', { contract_id: contract.id, version, sets })
  }
}

/** Returns the sets of rows of a contract in a version, with the payments it had at that time. */
export const contractSets = (call: Call, contract: Row, version: number): ReturnType<typeof setsIn> =>
  Object.assign(setsIn(call, CONTRACT, contract, version), former(call.records, contract, version)?.sets)
