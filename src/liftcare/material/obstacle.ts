import { approvalOf } from '@/approvals/decide'
import type { MaterialRequestStage } from '@/approvals/kinds'
import { readApprovalLevels } from '@/approvals/levels'
import { noneIfMissing } from '@/kit/requests/list-of'

/** The stage that a request has to pass next, by its status. */
export const stages: Readonly<Partial<Record<string, MaterialRequestStage>>> = {
  'Just Created': 'Technical',
  'Technical Approved': 'Commercial',
}

/**
 * Returns why no one is asked to approve a request: it was never sent, or its stage has no approvers. Anyone can
 * then pass the stage. Returns undefined if there are approvers, or nothing to approve.
 */
export async function obstacleOf(id: number, status: string): Promise<'unsent' | 'unstaffed' | undefined> {
  const stage = stages[status]
  const isSent = (to: MaterialRequestStage) => approvalOf('MR', id, { stage: to }).hasRows()
  if (!stage || (await isSent(stage))) return
  if (stage === 'Commercial' || (await isSent('Commercial'))) return 'unstaffed'
  return (await noneIfMissing(readApprovalLevels('MR'))).length ? 'unsent' : 'unstaffed'
}
