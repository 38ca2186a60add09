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
      (isOpen(row) || (same(row.approved_by, user) && String(row.updated_at) >= since)),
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

/** The fields of an approval row that are saved as the client has sent them with a decision. */
const DECIDED = words('approved_on open_seq active')

/**
 * Saves an approver's decision as sent: an entry for each approval row that it changes. An approval only
 * changes rows of the approver's own level, and on an "AND" level only their own row.
 */
export function storeDecision(
  records: Records,
  type: string,
  record: number,
  user: number,
  level: unknown,
  sent: readonly Fields[],
): unknown {
  const rows = latestRows(records, type, record)
  const own = openRow(rows, user, { approval_setting_id: level })
  const decision = sent.find(({ id }) => same(own.id, id))?.approved_status
  if (!decision) throw new Refusal(422, 'The decision has to name your own approval row.')
  const isApproval = decision === 'Approved'
  if (!isApproval && decision !== 'Rejected' && decision !== SENT_BACK)
    throw new Refusal(422, 'This decision is not known.')
  for (const row of rows.filter(isApproval ? approvedWith(own) : isWaiting)) {
    const entry = sent.find(({ id }) => same(row.id, id))
    if (entry?.approved_status !== decision) continue
    const fields = DECIDED.flatMap((name) => (name in entry ? [[name, entry[name]]] : []))
    const signed = { approved_status: decision, approved_by: user }
    records.update('approval_process', row.id, { ...Object.fromEntries(fields), ...signed })
  }
  if (isApproval) openNext(records, type, record, own)
  return decision
}

/**
 * Applies a decision of which the client sends only the user's own approval row, and updates the rows of the
 * other approvers. Sample records are decided on without naming the row.
 */
export function decide(
  records: Records,
  type: string,
  record: number,
  user: number,
  decision: unknown,
  named: Fields = {},
) {
  const rows = latestRows(records, type, record)
  const own = openRow(rows, user, named)
  const change = (changed: readonly Row[], fields: Fields) => {
    const signed = { approved_by: user, approved_on: toMoment(records.now) }
    for (const { id } of changed) records.update('approval_process', id, { ...signed, ...fields })
  }
  if (decision === 'Reopen') return reopen(records, type, record, user)
  if (decision === 'Hold') return change([own], { approved_status: 'Hold' })
  if (decision === 'Reject' || decision === 'Rejected' || decision === SENT_BACK) {
    const { rejected } = kindOf(type).words ?? WORDS
    const approved_status = decision === SENT_BACK ? SENT_BACK : rejected
    return change(rows.filter(isWaiting), { approved_status, open_seq: true, active: false })
  }
  if (decision !== 'Approved') throw new Refusal(422, 'This decision is not known.')
  change(rows.filter(approvedWith(own)), { approved_status: 'Approved' })
  openNext(records, type, record, own)
}

/** Returns the approval row with these fields, if the user can decide on it now. */
function openRow(rows: readonly Row[], user: number, named: Fields): Row {
  const isNamed = (row: Row) => Object.entries(named).every(([name, value]) => same(row[name], value))
  const own = rows.find((row) => isOpen(row) && same(row.user_id, user) && isNamed(row))
  if (!own) throw new Refusal(403, 'There is nothing for you to decide on this record.')
  return own
}

/** Returns a filter for the rows that an approval covers: the approver's own, and all others of an "OR" level. */
const approvedWith = (own: Row) => (row: Row) =>
  row.id === own.id ||
  (isWaiting(row) &&
    folded(own.approval_condition) === 'or' &&
    row.approval_setting_id === own.approval_setting_id)

/** Asks all approvers of an item again, after its creator or an approver has submitted it again. */
export function reopen(records: Records, type: string, record: number, user: number) {
  const { words } = kindOf(type)
  if (!words) throw new Refusal(403, 'A decision on this kind of record cannot be reopened.')
  const rows = latestRows(records, type, record)
  if (!rows.some(({ user_id }) => same(user_id, user)) && !hasToResubmit(records, type, record, user))
    throw new Refusal(403, 'You are not an approver of this record.')
  for (const { id, approval_setting_id } of rows)
    records.update('approval_process', id, {
      approved_status: words.reopened,
      approved_by: null,
      approved_on: null,
      active: true,
      open_seq: approval_setting_id === rows[0]!.approval_setting_id,
    })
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
