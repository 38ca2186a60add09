import type { RouteLocationRaw } from 'vue-router'
import type { Id } from '@/kit/values/ids'

/** An item on which the signed-in user can decide: the own approval row, and its level. */
export interface WaitingItem {
  id: Id
  proc_approval_id: Id
  proc_approval_setting_id: Id
}

/** The page on which an approver decides; an item on hold is brought up again there. */
export const decisionPage = (
  { id, proc_approval_id, proc_approval_setting_id }: WaitingItem,
  status: string,
): RouteLocationRaw => ({
  path: `/item_mstr/edit/${encodeURIComponent(id)}`,
  query: {
    proc_approval_id,
    proc_approval_setting_id,
    passingStatus: status === 'Hold' ? 'ToReSubmit' : 'ToApproveOrRejectOrHold',
  },
})
