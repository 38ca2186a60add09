import type { approvalOf } from '@/approvals/decide'
import { answerOr } from '@/kit/requests/shared-record'
import { isBlank } from '@/kit/values/ids'

/** Whether a record is new, or waits for its approval: customers and lifts are stored without a status. */
export const isNew = (status?: string | null) => isBlank(status) || status === 'Just Created'

/** Whether a record has been rejected: after a decision in the inbox the service says so in its own words. */
export const wasRejected = (status?: string | null) => /reject/i.test(status ?? '')

/** Whether nobody has been asked to approve a record that waits for its approval. Where nobody says so, somebody has. */
export async function isUnsent(status: string | null | undefined, approval: ReturnType<typeof approvalOf>) {
  if (!isNew(status)) return false
  return !(await answerOr(true, () => approval.hasRows()))
}
