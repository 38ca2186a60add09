import { approvalOpener } from '@/approvals/ask-approvers'
import { isApprovedAtOnce, type ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import type { LiftEntry } from '../../schedules/lift-entry'
import { orWarn } from './outstanding'

interface Submitted {
  id(): number
  levels: ApprovalLevel[]
  lifts(): readonly LiftEntry[]
  /** Saves what the lifts owe when the contract comes into force. */
  owe(): Promise<unknown>
  /** Asks the approvers. Only needed by pages that may have asked them before. */
  ask?(id: number): unknown
}

/**
 * Returns the steps that follow a submission. If the contract is then in force, they save what its lifts owe.
 * They ask the approvers or, without approval levels, make the lifts live.
 */
export function submission({ id, levels, lifts, owe, ask }: Submitted): Step[] {
  const open = approvalOpener('Contract', levels)
  return [
    {
      failure: 'The contract is submitted, but the outstanding amounts of its lifts are not saved.',
      run: () => isApprovedAtOnce(levels) && orWarn(owe),
    },
    { failure: 'The contract is submitted, but was not sent for approval.', run: () => (ask ?? open)(id()) },
    {
      failure: 'The contract is approved, but its lifts are not live yet.',
      run() {
        const lift_params = lifts().map(({ lift_id }) => ({ id: lift_id, status: 'Live' }))
        return levels.length || $api.put('/multiple_update_lift', { lift_params })
      },
    },
  ]
}
