import type { Call } from '../../engine/call'
import type { Row, Rows } from '../../engine/table'
import { toId } from '../../engine/values'
import { CONTRACT, setsIn } from './agreements'

const former = (records: Rows, { id }: Row, version: number) =>
  records.where('former_payments', { contract_id: id, version })[0]

/** Keeps how a contract is paid in each of its versions, before lifts leave it with what they would still have paid. */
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

/** The sets of rows of a contract in a version, with the payments that it had then. */
export const contractSets = (call: Call, contract: Row, version: number): ReturnType<typeof setsIn> =>
  Object.assign(setsIn(call, CONTRACT, contract, version), former(call.records, contract, version)?.sets)
