import { isLastDecision } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { onlyWhen, resumable, type Step } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import type { Approvers } from '../views/request'

/** Returns the step that removes lifts from their contract. It runs once no more approvals are needed. */
export const leaving = (contract_id: number, lift_ids: () => readonly Id[]): Step => ({
  failure: 'The demerge is approved, but the lifts are still under the contract.',
  run: () => $api.post('finish_demerge', { contract_id, lift_ids: lift_ids() }),
})

/** Returns a function that approves a demerge. After the last approval, the lifts leave the contract. */
export function demergeApproval(id: number, lifts: readonly Id[], { approval }: Approvers) {
  let isLast = false
  return resumable([
    {
      failure: 'Your decision was not saved.',
      run: async () => void (isLast = isLastDecision(await approval.decide('approve'))),
    },
    ...onlyWhen(() => isLast, [leaving(id, () => lifts)]),
  ]).press
}
