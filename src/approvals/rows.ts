import { session } from '@/frame/session/session'
import { now } from '@/kit/values/dates'
import { isOff, isOn } from '@/kit/values/switches'
import { approvalKinds, type ContractPurpose, type MaterialRequestStage, type TransactionType } from './kinds'

/**
 * A record that needs approval carries one row for each approver of each level. An "OR" level is passed when
 * one of its approvers agrees, an "AND" level when all do.
 */

export interface ApprovalLevel {
  id: number
  level: string
  transaction_type: TransactionType
  users_id: number[]
  condition_apply: 'AND' | 'OR'
  mr_approval_type?: MaterialRequestStage
}

type Status = 'Just Created' | 'Approved' | 'Rejected' | 'resubmitted'

interface ApprovalRow {
  transaction_type_id: number
  approval_setting_id: number
  setting_type: 'NonMonetaryLevel'
  approval_condition: 'AND' | 'OR'
  level: string
  transaction_type: TransactionType
  user_id: number
  approved_status: Status
  approved_on: string | null
  approved_by: number | null
  created_by: number
  updated_by: number
  /** The level that follows; null on the last one. */
  approved_seq: number | null
  /** Whether the row may be decided now. */
  open_seq: boolean
  mr_transaction_type?: MaterialRequestStage
}

export interface StoredApprovalRow extends ApprovalRow {
  id: number
  active?: boolean
  /** What is wanted of a contract. */
  purpose?: ContractPurpose | null
}

/** Who acts, and when: "YYYY-MM-DD HH:mm:ss". */
interface Actor {
  userId: number
  now: string
}

/** The signed-in user, acting now. */
export const actingUser = () => ({ userId: session.number('USER_ID') ?? 0, now: now() })

const same = (one: unknown, other: unknown) => String(one) === String(other)

/** What a new record says of its approval: where there is no level, it is approved by being created. */
export const firstStatus = (levels: readonly ApprovalLevel[], creator: Actor) =>
  levels.length === 0
    ? { status: 'Approved', approved_by: creator.userId, approved_on: creator.now.slice(0, 10) }
    : {}

/** The rows with which a saved record goes into approval. */
export function openingRows(levels: ApprovalLevel[], recordId: number, creator: Actor): ApprovalRow[] {
  const isApproved = approvalOfCreator(levels, creator.userId)
  const rows = levels.flatMap((level, index) =>
    level.users_id.map((userId): ApprovalRow => {
      const approved = isApproved(level, userId)
      return {
        transaction_type_id: recordId,
        approval_setting_id: level.id,
        setting_type: 'NonMonetaryLevel',
        approval_condition: level.condition_apply,
        level: level.level,
        transaction_type: level.transaction_type,
        user_id: userId,
        approved_status: approved ? 'Approved' : 'Just Created',
        approved_on: approved ? creator.now : null,
        approved_by: approved ? creator.userId : null,
        created_by: creator.userId,
        updated_by: creator.userId,
        approved_seq: levels[index + 1]?.id ?? null,
        open_seq: false,
        ...(level.mr_approval_type && { mr_transaction_type: level.mr_approval_type }),
      }
    }),
  )
  const closed = new Set(
    rows.filter((row) => row.approved_status !== 'Approved').map((row) => row.approved_seq),
  )
  return rows.map((row) => ({ ...row, open_seq: !closed.has(row.approval_setting_id) }))
}

/**
 * Whoever may approve a record has approved it by creating it, on the own level and on those before it. With
 * two levels of one's own it is not plain how far that reaches, and nothing counts as approved.
 */
function approvalOfCreator(levels: ApprovalLevel[], userId: number) {
  const [own, another] = levels.filter(({ users_id }) => users_id.some((approver) => same(approver, userId)))
  return (level: ApprovalLevel, approver: number): boolean => {
    if (!own || another || approvalKinds[level.transaction_type].approvedByCreator === false) return false
    if (!same(level.id, own.id)) return Number(level.id) < Number(own.id)
    return level.condition_apply === 'OR' || same(approver, userId)
  }
}

/** What is sent for a decision: the rows that it touches and the level on which it is taken. */
export interface Decision {
  approval_process_bulk: Partial<StoredApprovalRow>[]
  approved_setting_id: number
  transaction_type_id: number
  transaction_type: TransactionType
  /** Only the technical decisions on a material request say so. */
  mr_transaction_type?: 'Technical'
}

/** A row that may be decided now. */
export const isOpenRow = (row: StoredApprovalRow) => isOn(row.open_seq) && isWaiting(row)

/** The row on which a user may decide now; all others are decided, of an earlier round, or not yet at their turn. */
export const openRow = (rows: readonly StoredApprovalRow[], userId: number) =>
  rows.find((row) => same(row.user_id, userId) && isOpenRow(row))

/** Whether nobody has to decide any more after a decision: it completed its level, and that was the last one. */
export const isLastDecision = ({ approval_process_bulk: rows }: Decision) =>
  rows.every(({ approved_status }) => approved_status === 'Approved') &&
  rows.some(({ approved_seq }) => !approved_seq)

type Decide = (rows: StoredApprovalRow[], approver: Actor) => Decision | null

/** The approval of a record by one of its approvers; null when there is nothing for this user to decide. */
export const approval: Decide = (rows, approver) => {
  const own = openRow(rows, approver.userId)
  if (!own) return null
  const waiting = rows.filter(
    (row) => isWaiting(row) && same(row.approval_setting_id, own.approval_setting_id),
  )
  const isDecided = (row: StoredApprovalRow) =>
    own.approval_condition === 'OR' || same(row.user_id, approver.userId)

  return decision(
    own,
    waiting.map((row) => ({
      id: row.id,
      approved_status: isDecided(row) ? 'Approved' : row.approved_status,
      user_id: row.user_id,
      approval_condition: row.approval_condition,
      level: row.level,
      approved_seq: row.approved_seq,
      approved_by: isDecided(row) ? approver.userId : null,
      approved_on: isDecided(row) ? approver.now : null,
      open_seq: row.open_seq,
      approval_setting_id: row.approval_setting_id,
      transaction_type: row.transaction_type,
      transaction_type_id: row.transaction_type_id,
    })),
  )
}

/** A rejection ends what still waits on the approver's level and on those after it. */
export const rejection: Decide = (rows, approver) =>
  refusal(rows, approver, ({ approval_condition, level }) => ({
    approved_status: 'Rejected',
    approval_condition,
    level,
  }))

/** Sends the record back to its author, who may bring it up again. */
export const resubmission: Decide = (rows, approver) =>
  refusal(rows, approver, () => ({ approved_status: 'resubmitted' }))

function refusal(
  rows: StoredApprovalRow[],
  approver: Actor,
  marks: (row: StoredApprovalRow) => Partial<StoredApprovalRow>,
): Decision | null {
  const own = openRow(rows, approver.userId)
  if (!own) return null
  const waiting = rows.filter(
    (row) => isWaiting(row) && Number(row.approval_setting_id) >= Number(own.approval_setting_id),
  )

  return decision(
    own,
    waiting.map((row) => ({
      id: row.id,
      user_id: row.user_id,
      ...marks(row),
      approved_by: approver.userId,
      approved_on: approver.now,
      open_seq: true,
      active: false,
    })),
  )
}

export const isWaiting = ({ approved_status, active }: Partial<StoredApprovalRow>) =>
  approved_status === 'Just Created' && !isOff(active)

const decision = (
  own: StoredApprovalRow,
  approval_process_bulk: Decision['approval_process_bulk'],
): Decision => ({
  approval_process_bulk,
  approved_setting_id: own.approval_setting_id,
  transaction_type_id: own.transaction_type_id,
  transaction_type: own.transaction_type,
  ...(own.mr_transaction_type === 'Technical' && { mr_transaction_type: own.mr_transaction_type }),
})
