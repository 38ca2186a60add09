import { isLastDecision } from '@/frame/approvals/rows'
import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { Typed } from '../../schedules/lift-entry'
import { pressable } from '../../schedules/records/pressable'
import { onlyWhen, type Approvers } from '../views/request'

/** A lift that has left a contract, or is about to. */
export interface Demerge {
  /** Unless it is new. */
  id?: number
  lift_id: number | null
  lift_code: string | null
  /** Whether it has left. */
  active: boolean
  /** What it owed when that was asked for, and what it owes now. */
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
  const answer = await $api.get('/demerge_details/by_contract', { params: { contract_id } })
  return listOf<Demerge>(answer).map((row) => ({
    ...row,
    active: row.active === true,
    accured: row.accured ?? 0,
    inadvance: row.inadvance ?? 0,
  }))
}

/** Those that have not been decided on. */
export const readPendingDemerges = async (contract_id: Id) =>
  (await readDemerges(contract_id)).filter(({ active }) => !active)

/** The lifts leave for good, once nobody has to agree any more. */
export const leaving = (contract_id: number, lift_ids: () => readonly Id[]): Step => ({
  failure: 'The demerge is approved, but the lifts are still under the contract.',
  run: () => $api.post('finish_demerge', { contract_id, lift_ids: lift_ids() }),
})

/** The approval of a demerge by one of its approvers. After the last one the lifts leave. */
export function demergeApproval(id: number, lifts: readonly Id[], { approval }: Approvers) {
  let isLast = false
  return pressable([
    {
      failure: 'Your decision is not saved.',
      run: async () => void (isLast = isLastDecision(await approval.decide('approve'))),
    },
    ...onlyWhen(() => isLast, [leaving(id, () => lifts)]),
  ])
}
