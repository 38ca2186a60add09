import { toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import type { Row, Rows } from '../../engine/table'
import { same, toIds, words } from '../../engine/values'
import { kindOf, WORDS } from './kinds'

type Fields = Record<string, unknown>

const WAITING = new Set(['Just Created', 'Open', 'Reopen', 'Hold'])
export const isWaiting = ({ approved_status }: Row) => WAITING.has(String(approved_status))

/** Whether an approver can decide on this row now. Rows on hold count, too. */
export const isOpen = (row: Row) => row.open_seq === true && isWaiting(row)

/** Returns the approval levels that meet these conditions, lowest first. Their dates do not matter. */
export function findLevels(records: Records, conditions: Record<string, unknown>): Row[] {
  const rank = ({ level }: Row) => Number(String(level).replace(/\D/g, ''))
  return records.where('approval_list', conditions).sort((a, b) => rank(a) - rank(b) || a.id - b.id)
}

/** Returns the levels that a new record has to pass today. Those for items end once they have an end date. */
export function levelsOf(records: Records, type: unknown): Row[] {
  const today = toDay(records.now)
  return findLevels(records, { transaction_type: type, active: true }).filter(
    ({ effective_from, effective_to }) =>
      type === 'ItemMaster'
        ? !effective_to
        : (!effective_from || String(effective_from) <= today) &&
          (!effective_to || String(effective_to) >= today),
  )
}

/** Returns the approval rows of a record's latest round. */
export function latestRows(records: Rows, type: unknown, record: unknown): Row[] {
  const rows = records
    .holding('approval_process', 'transaction_type_id', record)
    .filter(({ transaction_type }) => same(transaction_type, type))
  const round = Math.max(0, ...rows.map((row) => Number(row.round ?? 0)))
  return rows.filter((row) => Number(row.round ?? 0) === round).sort((a, b) => a.id - b.id)
}

/** Returns a function that lists the users a record waits for now, except any who put it on hold. */
export const openApprovers =
  (type: string) =>
  ({ id }: Row, records: Rows) =>
    latestRows(records, type, id)
      .filter(({ open_seq, approved_status }) => open_seq && approved_status === 'Just Created')
      .map(({ user_id }) => user_id)

/** Whether this kind of record has any approvers. */
export const needsApproval = (records: Records, type: string) =>
  levelsOf(records, type).some(({ users_id }) => toIds(users_id).length > 0)

/** Ends what is left of the previous approval round. Returns what distinguishes the rows of the next one. */
function nextRound(records: Records, type: string, record: number) {
  const { table, purpose: wanted } = kindOf(type)
  const purpose = wanted?.(records.need(table, record)) ?? null
  const earlier = latestRows(records, type, record)
  if (earlier.some((row) => isWaiting(row) && (row.purpose ?? null) !== purpose))
    throw new Refusal(422, 'Another request about this record is still waiting for approval.')
  for (const row of earlier.filter(isWaiting)) {
    records.update('approval_process', row.id, { active: false, open_seq: false })
  }
  return { round: Number(earlier[0]?.round ?? 0) + 1, purpose }
}

/** The fields of an approval row that are saved as sent. */
const SENT = words(`approval_setting_id setting_type approval_condition level mr_transaction_type user_id
  approved_seq open_seq`)

/** Returns the fields of a row that starts as approved, or undefined if its approver still has to decide. */
type Approval = (row: Fields, levels: Row[], place: number) => Fields | undefined

/** Accepts an approval from a sender who is an approver of the row's level or of a later one. */
export const approvedBy =
  (sender: number): Approval =>
  ({ approved_status, approved_by, approved_on }, levels, place) => {
    const isEntitled = levels.slice(place).some(({ users_id }) => toIds(users_id).includes(sender))
    if (approved_status === 'Approved' && same(approved_by, sender) && isEntitled)
      return { approved_by: sender, approved_on }
  }

/** Saves the approval rows that a client has sent for a record. No level may be left out. */
export function storeRound(
  records: Records,
  type: string,
  record: number,
  sent: readonly Fields[],
  approvalOf: Approval,
) {
  const levels = levelsOf(records, type)
  const placeOf = (row: Fields) =>
    levels.findIndex(
      ({ id, users_id }) =>
        same(id, row.approval_setting_id) && toIds(users_id).includes(Number(row.user_id)),
    )
  const places = new Set(sent.map(placeOf))
  const isWhole = levels.every(({ users_id }, place) => places.has(place) || !toIds(users_id).length)
  if (!isWhole || places.has(-1))
    throw new Refusal(422, 'These approvers do not match the approval levels of this kind of record.')
  const { waiting } = kindOf(type).words ?? WORDS
  const common = { transaction_type: type, transaction_type_id: record, ...nextRound(records, type, record) }
  for (const row of sent) {
    const approval = approvalOf(row, levels, placeOf(row))
    records.insert('approval_process', {
      ...Object.fromEntries(SENT.map((name) => [name, row[name] ?? null])),
      approved_status: approval ? 'Approved' : waiting,
      approved_by: null,
      approved_on: null,
      ...approval,
      ...common,
    })
  }
}

/**
 * Opens the level that follows the one of this row, once all approvals of its own level are given. A level
 * without approvers has no rows, so the one after it opens.
 */
export function openNext(records: Records, type: unknown, record: number, { id }: Row) {
  const { approval_setting_id, approved_seq } = records.need('approval_process', id)
  const waiting = latestRows(records, type, record).filter(isWaiting)
  const inLevel = (level: unknown) => waiting.filter((row) => same(row.approval_setting_id, level))
  if (!approved_seq || inLevel(approval_setting_id).length) return
  const [next] = [...inLevel(approved_seq), ...waiting]
  for (const row of inLevel(next?.approval_setting_id))
    records.update('approval_process', row.id, { open_seq: true })
}
