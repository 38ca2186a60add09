import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ifListed } from '@/kit/requests/rejections'
import { today } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { approvalKinds, type TransactionType } from './kinds'
import { readLeavers, withoutLeavers } from './leavers'
import type { ApprovalLevel } from './rows'

export interface Validity {
  effective_from?: string | null
  effective_to?: string | null
}

/** Loads one approval level, even if it is inactive. */
export const readLevel = async <Level extends object = ApprovalLevel>(id: Id): Promise<Level> =>
  (await $api.get<{ data: Level }>(path`approval_list/${id}`)).data.data

const isCommercial = (level: Pick<ApprovalLevel, 'mr_approval_type'>) =>
  level.mr_approval_type === 'Commercial'

/** Like `readActiveLevels`, but also returns approvers who are inactive. */
export async function readListedLevels<Level extends object>(type: TransactionType): Promise<Level[]> {
  const address = approvalKinds[type].levels ?? '/get_approval_list_asclevel'
  const params = { active: true, setting_type: 'NonMonetaryLevel', transaction_type: type }
  const levels = listOf<Level>(await $api.get(address, { params }))
  // The first commercial level of a material request can be listed before the second technical one.
  return levels.sort((one, other) => Number(isCommercial(one)) - Number(isCommercial(other)))
}

/**
 * Returns all active approval levels for a kind of record, including those that have ended or not begun yet.
 * Throws if they cannot be loaded, because an empty list means that no approval is needed.
 */
export async function readActiveLevels<Level extends object = ApprovalLevel>(
  type: TransactionType,
): Promise<Level[]> {
  const [levels, leavers] = [readListedLevels<Level>(type), readLeavers()]
  // Without levels, it does not matter whether this fails.
  leavers.catch(() => {})
  return withoutLeavers(await levels, leavers)
}

/** Returns the approval levels that a record has to pass if it is sent for approval today. */
export async function readApprovalLevels<Level extends object = ApprovalLevel>(
  type: TransactionType,
): Promise<Level[]> {
  const levels = await readActiveLevels<Level & Validity>(type)
  // Levels for items end as soon as they have an end date.
  if (type === 'ItemMaster') return levels.filter(({ effective_to }) => isBlank(effective_to))
  const day = today()
  const isInForce = await Promise.all(
    levels.map(async (level) => {
      const { effective_from: from, effective_to: to } = await validityOf(level)
      return (isBlank(from) || from! <= day) && (isBlank(to) || to! >= day)
    }),
  )
  return levels.filter((_, place) => isInForce[place])
}

/**
 * Returns the dates of a level. The list may not include them. A level whose dates are unknown is in force.
 */
export async function validityOf(level: Validity & { id?: Id }): Promise<Validity> {
  if ('effective_from' in level && 'effective_to' in level) return level
  return (await ifListed(readLevel<Validity>(level.id!))) ?? {}
}
