import { approvalOpener } from '@/approvals/ask-approvers'
import { actingUser, openingRows, type ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import type { LiftEntry } from '../../schedules/lift-entry'

interface Submitted {
  id(): number
  levels: ApprovalLevel[]
  lifts(): readonly LiftEntry[]
  /** Stores what the lifts owe from now on. */
  owe(): unknown
  /** Asks the approvers; a page that can ask them earlier does it in its own way. */
  ask?(id: number): unknown
}

/** Whether a contract that is submitted now runs at once: there are no approvers, or its maker is the last of them. */
export const isInForce = (levels: ApprovalLevel[], id: number) =>
  openingRows(levels, id, actingUser()).every(({ approved_status }) => approved_status === 'Approved')

/** What follows once a contract is submitted: its approvers are asked. Without any it runs from now on. */
export function submission({ id, levels, lifts, owe, ask }: Submitted): Step[] {
  const open = approvalOpener('Contract', levels)
  return [
    {
      failure: 'The contract is submitted, but the outstanding amounts of its lifts are not saved.',
      run: () => isInForce(levels, id()) && owe(),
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
