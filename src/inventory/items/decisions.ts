import type { LocationQuery } from 'vue-router'
import type { WaitingItem } from '@/approvals/item-decision'
import { readWaitingItems } from '@/approvals/own-turn'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { wasRejected } from '@/kit/requests/rejections'
import { reasonOf } from '@/kit/requests/save-failure'
import { answerOr } from '@/kit/requests/shared-record'
import { sameId, toId, type Id } from '@/kit/values/ids'

export type ItemDecision = 'Approved' | 'Reject' | 'Hold' | 'Reopen'

/** Decides on several items in one request, with the same reason for all. */
export const decideItems = (items: readonly WaitingItem[], approved_status: ItemDecision, reason = '') =>
  $api.post('approval_process_bulk_all', {
    item_mstrs_id: items.map(({ id }) => id),
    proc_approval_id: items.map(({ proc_approval_id }) => proc_approval_id),
    proc_approval_setting_id: items.map(({ proc_approval_setting_id }) => proc_approval_setting_id),
    transaction_type: 'ItemMaster',
    logged_user_id: session.text('USER_ID'),
    approved_status,
    reason_for_rejection: approved_status === 'Reject' ? reason : null,
    reason_of_hold: approved_status === 'Hold' ? reason : null,
  })

/** Submits an item on hold again. Used by its creator. */
export const reopenItem = (id: Id) =>
  $api.post('approval_process_bulk_only_status', {
    item_mstrs_id: [id],
    transaction_type: 'ItemMaster',
    logged_user_id: session.text('USER_ID'),
    approved_status: 'Reopen',
  })

/** Why an item was opened: to decide on it, or to submit it again. Null if for neither. */
export type ItemPurpose = { waiting: WaitingItem; reopens: boolean } | 'resubmit' | null

/**
 * Whether an item with this status can still be decided on or submitted again. The server checks whose turn
 * it is.
 */
export const isAwaited = (purpose: NonNullable<ItemPurpose>, status?: string | null) =>
  purpose === 'resubmit' || purpose.reopens ? !status || status === 'Hold' : status !== 'Reject'

const CHECK = 'Your first attempt may have been saved. Check the item in its list.'

/**
 * Returns a function that sends a decision on an item and reports success. If a retry is rejected after a
 * lost response, the first attempt may have been saved. The user is then asked to check, and the decision
 * counts as done. So it does if the approval row in `waiting` is closed: the user may also approve the next
 * level, which a retry must not decide.
 */
export function decisionSender(waiting?: WaitingItem) {
  let mayBeSaved = false
  const isOver = async ({ proc_approval_id: own }: WaitingItem) =>
    !(await readWaitingItems()).some(({ proc_approval_id }) => sameId(proc_approval_id, own))

  return async function send(decision: () => Promise<unknown>, done: ['success' | 'info', string]) {
    if (mayBeSaved && waiting && (await answerOr(false, () => isOver(waiting))))
      return void global_push_toast('warning', CHECK)
    try {
      await decision()
    } catch (error) {
      const earlierMayBeSaved = mayBeSaved
      mayBeSaved = !wasRejected(error)
      if (!earlierMayBeSaved || mayBeSaved) throw error
      return void global_push_toast('warning', `${CHECK} ${reasonOf(error)}`)
    }
    global_push_toast(...done)
  }
}

/**
 * Returns why an item was opened. Its creator may have submitted it again while the approver's own row still
 * says "Hold". The approver then decides on it as usual.
 */
export function purposeOf(
  { id, approved_status }: { id: Id; approved_status?: string | null },
  query: LocationQuery,
): ItemPurpose {
  if (query.NormalStatusToUpdate === 'HoldToReSumbit') return 'resubmit'
  const [proc_approval_id, proc_approval_setting_id] = [
    query.proc_approval_id,
    query.proc_approval_setting_id,
  ].map(toId)
  if (!proc_approval_id || !proc_approval_setting_id) return null
  return {
    waiting: { id, proc_approval_id, proc_approval_setting_id },
    reopens: query.passingStatus === 'ToReSubmit' && approved_status !== 'Reopen',
  }
}
