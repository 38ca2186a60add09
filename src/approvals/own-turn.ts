import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import type { TransactionType } from './kinds'
import { readLevel } from './levels'
import { openingRows, type ApprovalLevel, type StoredApprovalRow } from './rows'

/** A record in the user's inbox: one to decide on, or one already decided. */
export interface InboxRow {
  proc_transaction_type: TransactionType
  /** The id of the record. */
  transaction_mstr_id: number
  transaction_mstr_name: string
  proc_approved_status: string
  proc_approval_id: number
  proc_approval_setting_id: number
}

const user = () => session.number('USER_ID') ?? 0

/** The statuses of approval rows that need a decision. All but the first are only used for items. */
const WAITING = ['Just Created', 'Open', 'Reopen', 'Hold'] as const

/** Loads the records that are waiting for the signed-in user, or that this user has approved. */
export function readInbox(approval_status: (typeof WAITING)[number] | 'Approved'): Promise<InboxRow[]> {
  const params = { logged_user_id: user(), approval_status }
  return rowsOrNone($api.get('approval_process_all', { params }))
}

/**
 * Loads the items that are waiting for the signed-in user. The server may include them with the other
 * records, or only send them for their own statuses.
 */
export async function readWaitingItems(): Promise<InboxRow[]> {
  const isItem = ({ proc_transaction_type }: InboxRow) => proc_transaction_type === 'ItemMaster'
  const [all, ...own] = WAITING
  const included = (await readInbox(all)).filter(isItem)
  if (included.length) return included
  return (await Promise.all(own.map(readInbox))).flat().filter(isItem)
}

const isEarlier = (level: Id, other: Id) => Number(level) < Number(other)

/**
 * Rebuilds the approval rows of a record from the user's inbox, if the rows themselves cannot be loaded.
 * Returns none if it is not the user's turn. If all approvers of a level must agree, `readOpenUsers` adds the
 * others, whose rows have the id 0. `asked` leaves out later levels that do not concern the record.
 */
export async function readOwnTurn(
  type: TransactionType,
  recordId: number,
  levels: readonly ApprovalLevel[],
  readOpenUsers: () => Promise<readonly number[]>,
  asked = async (later: ApprovalLevel[]) => later,
): Promise<StoredApprovalRow[]> {
  const own = (await readInbox('Just Created')).find(
    (row) => row.proc_transaction_type === type && sameId(row.transaction_mstr_id, recordId),
  )
  if (!own) return []
  const { proc_approval_setting_id: levelId } = own
  const place = levels.findIndex(({ id }) => sameId(id, levelId))
  // The list lacks a level that was made inactive in the meantime. Later levels have higher ids.
  const level = levels[place] ?? (await readLevel(levelId))
  const later = place < 0 ? levels.filter(({ id }) => isEarlier(levelId, id)) : levels.slice(place + 1)
  const [next] = await asked(later)
  const row = {
    id: own.proc_approval_id,
    transaction_type: type,
    transaction_type_id: recordId,
    setting_type: 'NonMonetaryLevel' as const,
    approval_setting_id: levelId,
    approval_condition: level.condition_apply,
    level: level.level,
    user_id: user(),
    approved_status: 'Just Created' as const,
    approved_on: null,
    approved_by: null,
    created_by: 0,
    updated_by: 0,
    approved_seq: next?.id ?? null,
    open_seq: true,
  }
  if (row.approval_condition === 'OR') return [row]
  const others = (await readOpenUsers()).filter((id) => !sameId(id, user()))
  return [row, ...others.map((user_id) => ({ ...row, id: 0, user_id }))]
}

/** Whether an earlier level still needed an approval after the record was created. */
export const hasPassedOthers = (levels: ApprovalLevel[], own: StoredApprovalRow, creator: number) =>
  openingRows(levels, own.transaction_type_id, { userId: creator, now: '' }).some(
    ({ approved_status, approval_setting_id: id }) =>
      approved_status !== 'Approved' && isEarlier(id, own.approval_setting_id),
  )

/** Saves a decision with the user's own approval row; the server updates the other rows. */
export const decideInInbox = (
  row: Omit<InboxRow, 'transaction_mstr_name' | 'proc_approved_status'>,
  approved_status: 'Approved' | 'Reject',
  reason: string,
) =>
  $api.post('approval_process_bulk_all', {
    item_mstrs_id: [row.transaction_mstr_id],
    proc_approval_id: [row.proc_approval_id],
    proc_approval_setting_id: [row.proc_approval_setting_id],
    transaction_type: row.proc_transaction_type,
    logged_user_id: user(),
    approved_status,
    reason_for_rejection: approved_status === 'Reject' ? reason || null : null,
    reason_of_hold: null,
  })
