import type { approvalOf } from '@/frame/approvals/requests'
import { secondLook } from '@/kit/requests/shared-record'

/** Whether nobody has been asked to approve a record that waits for its approval. Where nobody says so, somebody has. */
export async function isUnsent(status: string | null, approval: ReturnType<typeof approvalOf>) {
  if (status !== 'Just Created') return false
  const look = async () => ({ isAsked: await approval.hasRows() })
  return !(await secondLook({ isAsked: true }, look)).isAsked
}
