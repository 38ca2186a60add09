import { addDays, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import type { Row } from '../../engine/table'
import { folded, same, words } from '../../engine/values'
import { stateOf } from '../../tables/states'
import { kindOf, KINDS, typeOf, WORDS } from './kinds'
import { outcomeOf, SENT_BACK } from './outcome'
import { isOpen, isWaiting, latestRows, openNext } from './rounds'

type Fields = Record<string, unknown>

/** Fields of the record itself that the client saves together with a decision. */
const DECISION = new Set(
  words(`
    status active approved_by approved_on rejected_by rejected_on reason_for_rejection resubmited_by resubmitted_on
    updated_by terms_and_condition_ids changed added_term removed_term demerger_date demerger_flag new_demerged_ids
  `),
)

/**
 * Whether the user can decide on the record, or has just decided. What belongs to the decision can be saved
 * for a day, or for as long as the record still shows as pending.
 */
export function decidesOn(records: Records, type: string, record: unknown, user: number): boolean {
  const { table, field = 'status' } = kindOf(type)
  const isShown = stateOf(records.get(table, record)?.[field]) !== 'pending'
  const since = isShown ? toMoment(addDays(records.now, -1)) : ''
  return latestRows(records, type, record).some(
    (row) =>
      same(row.user_id, user) &&
      (isOpen(row) || (same(row.approved_by, user) && String(row.approved_on) >= since)),
  )
}

/** Rejects a change of status to "approved" or "rejected" if the approvers have not decided on it. */
export function checkOutcome(records: Records, name: string, row: Row, user: number, { status }: Fields) {
  const type = typeOf(name)
  const [before, after] = [stateOf(row.status), stateOf(status)]
  if (!type || !KINDS[type]!.plain || status === undefined || before === after) return
  if (before === 'approved' && KINDS[type]!.follows?.test(String(status))) return
  const isApproved = outcomeOf(records, type, row.id) === 'approved'
  const isDecided =
    after === 'approved'
      ? before === 'cancelled' || isApproved
      : after !== 'rejected' || (!isApproved && decidesOn(records, type, row.id, user))
  if (!isDecided) throw new Refusal(422, 'Only its approvers can decide on this record.')
}

/** Whether these fields belong to the user's decision on the record, and may be saved with it. */
export function goesWithDecision(
  records: Records,
  name: string,
  record: number,
  user: number,
  fields: object,
) {
  const type = typeOf(name)
  const row = records.get(name, record)
  return (
    type !== undefined &&
    Object.entries(fields).every(([field, value]) => DECISION.has(field) || same(row?.[field], value)) &&
    // Only rejected records can be inactivated this way.
    (Reflect.get(fields, 'active') !== false || stateOf(row?.status) === 'rejected') &&
    decidesOn(records, type, record, user)
  )
}

/**
 * Saves an approver's decision. Except for "Reopen", the approver needs a waiting row on the open level.
 * `named` holds the ids of the rows to change, if the request names them.
 */
export function decide(
  records: Records,
  type: unknown,
  record: number,
  user: number,
  decision: unknown,
  named?: readonly unknown[],
) {
  const rows = latestRows(records, type, record)
  const { reopened, rejected } = kindOf(type).words ?? WORDS
  const change = (row: Row, fields: Record<string, unknown>) =>
    records.update('approval_process', row.id, fields)
  const signed = { approved_by: user, approved_on: toMoment(records.now) }

  if (decision === 'Reopen') {
    if (!kindOf(type).words) throw new Refusal(403, 'A decision on this kind of record cannot be reopened.')
    if (!rows.some(({ user_id }) => same(user_id, user)) && !hasToResubmit(records, type, record, user))
      throw new Refusal(403, 'You are not an approver of this record.')
    const unsigned = { approved_by: null, approved_on: null, active: true, open_seq: false }
    for (const row of rows) change(row, { approved_status: reopened, ...unsigned })
    return openNext(records, type, record)
  }
  const mine = rows.find((row) => isOpen(row) && same(row.user_id, user))
  if (!mine) throw new Refusal(403, 'There is nothing for you to decide on this record.')
  const waiting = rows.filter((row) => isWaiting(row) && (!named || named.some((id) => same(id, row.id))))
  if (!waiting.includes(mine)) throw new Refusal(422, 'The decision has to name your own approval row.')
  if (decision === 'Hold') return change(mine, { approved_status: 'Hold', ...signed })
  if (decision === 'Reject' || decision === 'Rejected' || decision === SENT_BACK) {
    const approved_status = decision === SENT_BACK ? SENT_BACK : rejected
    for (const row of waiting) {
      change(row, { approved_status, open_seq: true, active: false, ...signed })
    }
    return
  }
  if (decision !== 'Approved') throw new Refusal(422, 'This decision is not known.')
  const together = folded(mine.approval_condition) !== 'and'
  for (const row of waiting) {
    const passed = together && row.approval_setting_id === mine.approval_setting_id
    if (passed || row.id === mine.id) change(row, { approved_status: 'Approved', ...signed })
  }
  openNext(records, type, record)
}

/** Whether the user created the record and has to submit it again because it was put on hold. */
export function hasToResubmit(records: Records, type: unknown, record: unknown, user: number): boolean {
  const { table, field = 'status', words } = kindOf(type)
  const row = records.get(table, record)
  // The record may be reopened already, if the response to an earlier attempt was lost.
  return Boolean(
    words && same(row?.created_by, user) && ['Hold', words.reopened].includes(String(row?.[field])),
  )
}
