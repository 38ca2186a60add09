import type { approvalOf } from '@/approvals/decide'
import { answerOr } from '@/kit/requests/shared-record'
import { isBlank } from '@/kit/values/ids'

/** Whether a record is new or waiting for approval. Customers and lifts may be saved without a status. */
export const isNew = (status?: string | null) => isBlank(status) || status === 'Just Created'

/** Whether a record has been rejected. The status text differs after a rejection in the inbox. */
export const wasRejected = (status?: string | null) => /reject/i.test(status ?? '')

/** Whether a new record has not been sent for approval yet. Returns false if that cannot be loaded. */
export async function isUnsent(status: string | null | undefined, approval: ReturnType<typeof approvalOf>) {
  if (!isNew(status)) return false
  return !(await answerOr(true, () => approval.hasRows()))
}
