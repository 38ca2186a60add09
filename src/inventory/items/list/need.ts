import { ref, type Ref } from 'vue'
import type { TransactionType } from '@/approvals/kinds'
import { readApprovalLevels } from '@/approvals/levels'
import { logFailure } from '@/kit/requests/log'

/** Some kinds of record name the approvers of a level otherwise. */
interface Approvers {
  users_id?: unknown[] | null
  user_ids?: unknown[] | null
}

/** Whether anybody has to approve records of a kind; true as long as that is not known. */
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

/** What people read for the approval status of an item. */
export const to_shows_status_text_only = (status: string | null | undefined): string =>
  TEXTS.get(status ?? '') ?? status ?? ''
