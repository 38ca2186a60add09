import { toMoment } from '../engine/dates'
import type { Records } from '../engine/records'
import type { Row } from '../engine/table'
import { same, toIds } from '../engine/values'
import { decide } from '../mechanisms/approvals/decisions'
import { kindOf } from '../mechanisms/approvals/kinds'
import { SENT_BACK, updateStatus } from '../mechanisms/approvals/outcome'
import { approvedBy, levelsOf, storeRound } from '../mechanisms/approvals/rounds'

/** Returns the approval rows that a client sends for a record. Levels up to the sender's own start as approved. */
export function approvalRows(levels: readonly Row[], record: number, sender: number, now: Date) {
  const own = levels.findIndex(({ users_id }) => toIds(users_id).includes(sender))
  const isPassed = (place: number) =>
    place < own || (place === own && levels[place]!.condition_apply === 'OR')
  return levels.flatMap((level, place) =>
    toIds(level.users_id).map((user_id) => {
      const isApproved = isPassed(place) || (place === own && same(user_id, sender))
      return {
        transaction_type: level.transaction_type,
        transaction_type_id: record,
        approval_setting_id: level.id,
        setting_type: level.setting_type,
        approval_condition: level.condition_apply,
        level: level.level,
        mr_transaction_type: level.mr_approval_type,
        user_id,
        approved_status: isApproved ? 'Approved' : 'Just Created',
        approved_by: isApproved ? sender : null,
        approved_on: isApproved ? toMoment(now) : null,
        approved_seq: levels[place + 1]?.id ?? null,
        open_seq: place === 0 || isPassed(place - 1),
      }
    }),
  )
}

/** An approver's decision on a sample record. */
type Decision = [user: number, decision: string]

/**
 * Sends a sample record to its approvers, applies their decisions one after the other, and returns the record.
 * Like a client, it saves who has rejected the record or sent it back.
 */
export function sendToApprovers(
  records: Records,
  type: string,
  record: number,
  creator: number,
  decisions: readonly Decision[] = [],
): Row {
  // Items need all approvals, even that of their creator.
  const sender = type === 'ItemMaster' ? 0 : creator
  const rows = approvalRows(levelsOf(records, type), record, sender, records.now)
  storeRound(records, type, record, rows, approvedBy(sender))
  for (const [user, decision] of decisions) decide(records, type, record, user, decision)
  const { id } = updateStatus(records, type, record)
  const [user, decision] = decisions.at(-1) ?? []
  const now = toMoment(records.now)
  const signature = {
    Rejected: { rejected_by: user, rejected_on: now },
    [SENT_BACK]: { resubmited_by: user, resubmitted_on: now },
  }[String(decision)]
  return records.update(kindOf(type).table, id, signature ?? {})
}
