import { ref, type Ref } from 'vue'
import type { TransactionType } from '@/approvals/kinds'
import { readApprovalLevels } from '@/approvals/levels'
import { logFailure } from '@/kit/requests/log'

/** The approvers of a level. The name of the field depends on the kind of record. */
interface Approvers {
  users_id?: unknown[] | null
  user_ids?: unknown[] | null
}

/** Whether anyone has to approve records of this type. True until the levels are known. */
export function is_Authorization_need(type: TransactionType): Ref<boolean> {
  const isNeeded = ref(true)
  readApprovalLevels<Approvers>(type)
    .then((levels) => {
      isNeeded.value = levels.some(({ users_id, user_ids }) => users_id?.length || user_ids?.length)
    })
    .catch((error: unknown) => logFailure(`Approval levels of ${type}`, error))
  return isNeeded
}

const TEXTS = new Map([
  ['Open', 'Pending'],
  ['Approved', 'Approved'],
  ['Hold', 'On Hold'],
  ['Reject', 'Rejected'],
  ['Reopen', 'Reopened'],
])

/** Returns the text for an approval status. */
export const to_shows_status_text_only = (status: string | null | undefined): string =>
  TEXTS.get(status ?? '') ?? status ?? ''
