import { sameId, type Id } from '@/kit/values/ids'
import type { Creator } from './creator'

/** An approval level that items have to pass. */
export interface ItemLevel {
  id: Id
  name?: string
  type?: string | null
  setting_type?: string
  condition_apply: 'AND' | 'OR'
  transaction_type: string
  user_ids: Id[]
}

/**
 * Returns the approval fields of a new item. If no level has an approver, the item is approved immediately.
 */
export const startingStatus = (levels: readonly ItemLevel[], { userId, now }: Creator) =>
  levels.some(({ user_ids }) => user_ids.length)
    ? {}
    : { approved_status: 'Approved', approved_by: userId, approved_on: now.slice(0, 10) }

/** Returns a row for each approver of each level. The first level with an approver is open. */
function rowsOf(levels: readonly ItemLevel[], item: Id, { userId }: Creator) {
  const open = levels.find(({ user_ids }) => user_ids.length)
  return levels.flatMap((level, index) =>
    level.user_ids.map((user_id) => ({
      level,
      row: {
        transaction_type_id: item,
        approval_setting_id: level.id,
        user_id,
        approval_condition: level.condition_apply,
        transaction_type: level.transaction_type,
        created_by: userId,
        updated_by: null as Id | null,
        approved_status: 'Open',
        approved_on: null as string | null,
        approved_by: null as Id | null,
        approved_seq: levels[index + 1]?.id ?? null,
        open_seq: level === open,
      },
    })),
  )
}

/** Returns the rows with which new items are sent for approval. */
export const approvalRows = (levels: readonly ItemLevel[], items: readonly Id[], creator: Creator) =>
  items.flatMap((item) =>
    rowsOf(levels, item, creator).map(({ level, row }) => ({
      ...row,
      setting_type: level.setting_type,
      type: level.type,
      level: level.name,
    })),
  )

/**
 * Returns the approval rows of a new material. All rows up to the creator's first one are approved
 * immediately, and so are all levels that the creator can approve alone. The first other level is open.
 */
export function materialApprovalRows(levels: readonly ItemLevel[], item: Id, creator: Creator) {
  const isCreator = (user: Id) => sameId(user, creator.userId)
  const rows = rowsOf(levels, item, creator)
  const own = rows.findIndex(({ row }) => isCreator(row.user_id))
  const isApproved = ({ level }: (typeof rows)[number], index: number) =>
    index <= own || (level.condition_apply === 'OR' && level.user_ids.some(isCreator))
  const open = rows.find((entry, index) => !isApproved(entry, index))?.level
  const approved = {
    approved_status: 'Approved',
    updated_by: creator.userId,
    approved_by: creator.userId,
    approved_on: creator.now,
    open_seq: true,
  }
  return rows.map((entry, index) => ({
    sno: index + 1,
    ...entry.row,
    open_seq: entry.level === open,
    ...(isApproved(entry, index) && approved),
  }))
}
