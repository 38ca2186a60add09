import { $api } from '@/frame/requests/http'
import { approvalKinds, type TransactionType } from './kinds'
import { withoutLeavers } from './leavers'
import type { ApprovalLevel } from './rows'

/**
 * Returns the approval levels for a kind of record. Throws if they cannot be loaded, because an empty list
 * means that no approval is needed.
 */
export async function readApprovalLevels<Level extends object = ApprovalLevel>(
  type: TransactionType,
): Promise<Level[]> {
  const address = approvalKinds[type].levels ?? '/get_approval_list_asclevel'
  const params = { active: true, setting_type: 'NonMonetaryLevel', transaction_type: type }
  const answer = await $api.get<{ data: (Level & { effective_to?: string | null })[] }>(address, { params })
  const levels = answer.data.data
  if (!Array.isArray(levels)) throw new Error(`The approval levels of ${type} could not be read`)
  return withoutLeavers(type === 'ItemMaster' ? levels.filter((level) => !level.effective_to) : levels)
}
