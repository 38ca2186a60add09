import type { approvalOf } from '@/approvals/decide'
import { isApprovedAtOnce, type ApprovalLevel } from '@/approvals/rows'
import { repeatable, type Step } from '@/kit/requests/chain'

export type Action = 'approve' | 'reject' | 'resubmit'

const DECIDED: Record<Action, string> = { approve: 'Approved', reject: 'Rejected', resubmit: 'Resubmitted' }

/** Returns the message after a decision, such as "CN-1002 Approved Successfully". */
export const decisionNotice = (number: string, action: Action) => `${number} ${DECIDED[action]} Successfully`

/** Returns where to find a submitted record, because lists open on approved ones. Empty if approved at once. */
export const pendingNotice = (what: 'contract' | 'quotation', levels: ApprovalLevel[]) =>
  isApprovedAtOnce(levels) ? '' : `The ${what} is now under "Pending".`

/** Returns a function that returns the steps for an approver's decision. The whole record is saved first. */
export function decisionPresses(
  approval: Pick<ReturnType<typeof approvalOf>, 'needTurn' | 'decide' | 'showApproval'>,
  whole: readonly Step[],
  failure: string,
) {
  let reason = ''
  const press = (action: Action) =>
    repeatable([
      { failure: 'Nothing was decided.', run: () => approval.needTurn() },
      ...whole,
      { failure, run: () => approval.decide(action, reason) },
      {
        failure: 'Your approval is saved, but the record does not show it yet.',
        run: () => action === 'approve' && approval.showApproval(),
      },
    ])
  const presses = { approve: press('approve'), reject: press('reject'), resubmit: press('resubmit') }

  return (action: Action, why = '') => {
    reason = why
    return presses[action]
  }
}
