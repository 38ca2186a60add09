import { session } from '@/frame/session/session'
import { now } from '@/kit/values/dates'
import { isOff, isOn } from '@/kit/values/switches'
import { approvalKinds, type ContractPurpose, type MaterialRequestStage, type TransactionType } from './kinds'

/**
 * A level of approval. A record gets one row for each approver of each level. An "OR" level needs one
 * approval, an "AND" level needs all.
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
  /** The id of the next level; null on the last one. */
  approved_seq: number | null
  /** Whether the approval has reached this level. */
  open_seq: boolean
  mr_transaction_type?: MaterialRequestStage
}

export interface StoredApprovalRow extends ApprovalRow {
  id: number
  active?: boolean
  /** What the approvers of a contract decide on. */
  purpose?: ContractPurpose | null
}

/** A user, and the time of their action as "YYYY-MM-DD HH:mm:ss". */
interface Actor {
  userId: number
  now: string
}

/** Returns the signed-in user and the current time. */
export const actingUser = () => ({ userId: session.number('USER_ID') ?? 0, now: now() })

const same = (one: unknown, other: unknown) => String(one) === String(other)

/** Returns the approval fields of a new record. Without levels, it is approved by being created. */
export const firstStatus = (levels: readonly ApprovalLevel[], creator: Actor) =>
  levels.length === 0
    ? { status: 'Approved', approved_by: creator.userId, approved_on: creator.now.slice(0, 10) }
    : {}

/** Returns the approval rows with which a saved record is sent to its approvers. */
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

/** Whether a record that the user submits is approved at once, because no one else has to approve it. */
export const isApprovedAtOnce = (levels: ApprovalLevel[]) =>
  openingRows(levels, 0, actingUser()).every(({ approved_status }) => approved_status === 'Approved')

/**
 * Returns a function that checks which rows count as approved because an approver created the record. These
 * are the rows of earlier levels and of the creator's own level; on an "AND" level, only the creator's row.
 * If the creator is on two levels, none count.
 */
function approvalOfCreator(levels: ApprovalLevel[], userId: number) {
  const [own, another] = levels.filter(({ users_id }) => users_id.some((approver) => same(approver, userId)))
  return (level: ApprovalLevel, approver: number): boolean => {
    if (!own || another || approvalKinds[level.transaction_type].approvedByCreator === false) return false
    if (!same(level.id, own.id)) return Number(level.id) < Number(own.id)
    return level.condition_apply === 'OR' || same(approver, userId)
  }
}

/** The request for a decision: the rows it changes, and the user's level. */
export interface Decision {
  approval_process_bulk: Partial<StoredApprovalRow>[]
  approved_setting_id: number
  transaction_type_id: number
  transaction_type: TransactionType
  /** Set only for technical decisions on a material request. */
  mr_transaction_type?: 'Technical'
}

/** Whether a row can be decided now. */
export const isOpenRow = (row: StoredApprovalRow) => isOn(row.open_seq) && isWaiting(row)

/** Returns the row that the user can decide now, if there is one. */
export const openRow = (rows: readonly StoredApprovalRow[], userId: number) =>
  rows.find((row) => same(row.user_id, userId) && isOpenRow(row))

/** Whether a decision completes the last level, so that no one else has to decide. */
export const isLastDecision = ({ approval_process_bulk: rows }: Decision) =>
  rows.every(({ approved_status }) => approved_status === 'Approved') &&
  rows.some(({ approved_seq }) => !approved_seq)

type Decide = (rows: StoredApprovalRow[], approver: Actor) => Decision | null

/** Returns the request that approves a record, or null if there is nothing for this user to decide. */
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

/**
 * Returns the request that rejects a record. It closes the waiting rows of the user's level and of later
 * levels.
 */
export const rejection: Decide = (rows, approver) =>
  refusal(rows, approver, ({ approval_condition, level }) => ({
    approved_status: 'Rejected',
    approval_condition,
    level,
  }))

/** Returns the request that sends a record back to its author, who can submit it again. */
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
