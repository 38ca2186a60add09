import type { RouteLocationRaw } from 'vue-router'
import type { Id } from '@/kit/values/ids'

/** An item that the signed-in user can decide on, with the ids of their approval row and its level. */
export interface WaitingItem {
  id: Id
  proc_approval_id: Id
  proc_approval_setting_id: Id
}

/** Returns the page where an approver decides on an item, or submits an item on hold again. */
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
