import { approvalKinds, type TransactionType } from '@/approvals/kinds'
import { withoutLeavers } from '@/approvals/leavers'
import { readListedLevels, validityOf } from '@/approvals/levels'
import type { ApprovalLevel } from '@/approvals/rows'
import { filterAsync } from '@/kit/requests/send-all'
import { today } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'

/** The approvers of items are in `user_ids`, all others in `users_id`. */
type Level = Omit<ApprovalLevel, 'users_id'> & Partial<Record<'users_id' | 'user_ids', Id[] | null>>

const approversOf = ({ users_id, user_ids }: Level) => users_id ?? user_ids ?? []

/** Returns the names of the approval levels that no record passes without this user. */
export async function soleApprovals(user: Id, missed: (error: unknown) => void): Promise<string[]> {
  const readLevels = (kind: TransactionType) =>
    readListedLevels<Level>(kind).catch((error): Level[] => {
      missed(error)
      return []
    })
  const levels = await Promise.all((Object.keys(approvalKinds) as TransactionType[]).map(readLevels))
  const own = levels.flat().filter((level) => approversOf(level).some((id) => sameId(id, user)))
  const sole = (await withoutLeavers(own)).filter(
    (level) => level.condition_apply === 'AND' || approversOf(level).length === 1,
  )
  return (await filterAsync(sole, isStillUsed)).map(({ transaction_type, mr_approval_type, level }) =>
    [transaction_type, mr_approval_type, level].filter(Boolean).join(' '),
  )
}

/** Whether new records need a level, now or later. Levels for items end as soon as they have an end date. */
async function isStillUsed(level: Level) {
  const { effective_to: end } = await validityOf(level)
  return isBlank(end) || (level.transaction_type !== 'ItemMaster' && end >= today())
}
