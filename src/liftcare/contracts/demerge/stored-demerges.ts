import { $api } from '@/frame/requests/http'
import { rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { Typed } from '../../schedules/lift-entry'

/** A lift that has left a contract, or is about to. */
export interface Demerge {
  /** Missing if the row is new. */
  id?: number
  lift_id: number | null
  lift_code: string | null
  /** Whether the lift has left the contract. */
  active: boolean
  /** What the lift owed when the demerge was requested, and what it owes now. */
  outstanding: Typed
  current_outstanding: Typed
  accured: Typed
  inadvance: Typed
  adjustment_value: Typed
  demerged_date: string | null
  reason_for_demerge: Id | null
  reason: string | null
}

export async function readDemerges(contract_id: Id): Promise<Demerge[]> {
  const request = $api.get('/demerge_details/by_contract', { params: { contract_id } })
  return (await rowsOrNone<Demerge>(request)).map((row) => ({
    ...row,
    active: isOn(row.active),
    accured: row.accured ?? 0,
    inadvance: row.inadvance ?? 0,
  }))
}

/** Loads the demerges of lifts that have not left the contract yet. */
export const readPendingDemerges = async (contract_id: Id) =>
  (await readDemerges(contract_id)).filter(({ active }) => !active)
