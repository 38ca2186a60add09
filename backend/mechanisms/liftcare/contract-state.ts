import { toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { stateOf } from '../../tables/states'

const REPLACED = new Set(['Merged with O/S', 'Contract Renewed'])

/** Whether a newer contract has replaced this one. */
export const isReplaced = ({ status }: Row) => REPLACED.has(String(status))

/** Whether lifts are maintained under a contract: it is in force, or has expired without being replaced. */
export const runs = (contract: Row | undefined): boolean =>
  contract !== undefined && stateOf(contract.status) === 'approved' && !isReplaced(contract)

/** Returns the lifts of a contract that have not left it. */
export function liftsUnder({ lift_ids, demerged_ids }: Row): number[] {
  const gone = new Set(toIds(demerged_ids))
  return toIds(lift_ids).filter((id) => !gone.has(id))
}

/** Whether a lift is maintained under a contract on a day. One that leaves stays until the agreed day. */
export const isUnder = (records: Records, contract: Row, lift: number, day: string): boolean =>
  liftsUnder(contract).includes(lift) ||
  records
    .holding('demerger_details', 'contract_id', contract.id)
    .some((row) => row.active === true && same(row.lift_id, lift) && day < String(row.demerged_date ?? ''))

/** What the approvers of a contract are asked for. */
export type Purpose = 'contract' | 'cancellation' | 'demerge'

export const purposeOf = ({ status, new_demerged_ids, cancel_flag }: Row): Purpose => {
  if (stateOf(status) !== 'approved') return 'contract'
  if (toIds(new_demerged_ids).length > 0) return 'demerge'
  return cancel_flag === true ? 'cancellation' : 'contract'
}

/** Puts the lifts of a contract into service after its first approval. */
export function begin(records: Records, contract: Row) {
  for (const id of liftsUnder(contract))
    if (records.get('lift', id)) records.update('lift', id, { status: 'Live' })
}

/** Statuses of lifts under a contract. `setFreeLifts` does not change them. */
const MAINTAINED = new Set(['Live', 'Change Customer'])

/** Sets the status of an agreement's lifts, except for those under a contract. */
export function setFreeLifts(records: Records, { lift_ids }: Row, status: string) {
  for (const id of toIds(lift_ids)) {
    const lift = records.get('lift', id)
    if (lift && !MAINTAINED.has(String(lift.status))) records.update('lift', id, { status })
  }
}

/** Moves a lift that has left its contract to another one that covers it. If there is none, it becomes free. */
function release(records: Records, contract: Row, lift: number) {
  const other = records
    .holding('contract_details', 'customer_id', contract.customer_id)
    .filter((one) => one.id !== contract.id && (runs(one) || same(one.new_contract_id, contract.id)))
    .findLast((one) => liftsUnder(one).includes(lift))
  const free = { contract_id: null, amc_start_date: null, amc_end_date: null, status: 'Approved' }
  records.update('lift', lift, other ? { contract_id: other.id } : free)
}

/** Releases lifts that leave their contract as soon as the agreed day has come. */
export function freeLeavers(records: Records) {
  for (const { contract_id, lift_id } of records.where('demerger_details', { active: true })) {
    const contract = records.get('contract_details', contract_id)
    const [lift, today] = [Number(lift_id), toDay(records.now)]
    if (!contract || !same(records.get('lift', lift)?.contract_id, contract.id)) continue
    if (!isUnder(records, contract, lift, today)) release(records, contract, lift)
  }
}

/** Inactivates the future visits to a lift that its contract has planned, from the day `from` on if given. */
export function dropVisits(records: Records, contract: Row, lift: number, from = '') {
  const planned = records
    .holding('visit_frequency', 'contract_id', contract.id)
    .filter(({ lift_id }) => same(lift_id, lift))
    .flatMap(({ ticket_id }) => records.get('ticket_detail', ticket_id) ?? [])
    .filter(({ status }) => status === 'Open')
  for (const { id, ticket_date } of planned)
    if (String(ticket_date) > toDay(records.now) && String(ticket_date) >= from)
      records.update('ticket_detail', id, { active: false })
}
