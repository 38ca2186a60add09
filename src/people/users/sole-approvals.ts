import { approvalKinds, type TransactionType } from '@/approvals/kinds'
import { readActiveLevels } from '@/approvals/levels'
import type { ApprovalLevel } from '@/approvals/rows'
import { logFailure } from '@/kit/requests/log'
import { sameId, type Id } from '@/kit/values/ids'

/** The approvers of items are in `user_ids`, all others in `users_id`. */
type Level = Omit<ApprovalLevel, 'users_id'> & Partial<Record<'users_id' | 'user_ids', Id[] | null>>

const readLevels = (kind: TransactionType) =>
  readActiveLevels<Level>(kind).catch((error): Level[] => {
    logFailure('Approval levels', error)
    return []
  })

/** Returns the names of the approval levels that no record passes without this user. */
export async function soleApprovals(user: Id): Promise<string[]> {
  const levels = await Promise.all((Object.keys(approvalKinds) as TransactionType[]).map(readLevels))
  return levels
    .flat()
    .filter(({ users_id, user_ids, condition_apply }) => {
      const approvers = users_id ?? user_ids ?? []
      const isAlone = approvers.length === 1 || condition_apply === 'AND'
      return isAlone && approvers.some((id) => sameId(id, user))
    })
    .map(({ transaction_type, mr_approval_type, level }) =>
      [transaction_type, mr_approval_type, level].filter(Boolean).join(' '),
    )
}
