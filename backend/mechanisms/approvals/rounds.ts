import { toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import type { Row, Rows } from '../../engine/table'
import { folded, same, toIds, words } from '../../engine/values'
import { kindOf, WORDS } from './kinds'

const WAITING = new Set(['Just Created', 'Open', 'Reopen', 'Hold'])
export const isWaiting = ({ approved_status }: Row) => WAITING.has(String(approved_status))

/** Whether an approver can decide on this row now. Rows on hold count, too. */
export const isOpen = (row: Row) => row.open_seq === true && isWaiting(row)

/** The stages of a material request, in their order. */
const STAGES = ['Technical', 'Commercial']

/** Returns the active approval levels for a kind of record in their order, whatever their dates. */
export function activeLevels(records: Records, type: unknown, stage?: string): Row[] {
  const rank = ({ mr_approval_type, level }: Row) =>
    Math.max(STAGES.indexOf(String(mr_approval_type)), 0) * 1000 + Number(String(level).replace(/\D/g, ''))
  return records
    .where('approval_list', { transaction_type: type, active: true })
    .filter(({ mr_approval_type }) => !stage || mr_approval_type === stage)
    .sort((a, b) => rank(a) - rank(b) || a.id - b.id)
}

/** Returns the levels that a new record has to pass today. Those for items end once they have an end date. */
function levelsOf(records: Records, type: unknown): Row[] {
  const today = toDay(records.now)
  return activeLevels(records, type).filter(({ effective_from, effective_to }) =>
    type === 'ItemMaster'
      ? !effective_to
      : (!effective_from || String(effective_from) <= today) &&
        (!effective_to || String(effective_to) >= today),
  )
}

/** Returns the approval rows of a record's latest round, open ones first. */
export function latestRows(records: Rows, type: unknown, record: unknown): Row[] {
  const rows = records
    .holding('approval_process', 'transaction_type_id', record)
    .filter(({ transaction_type }) => same(transaction_type, type))
  const round = Math.max(0, ...rows.map((row) => Number(row.round ?? 0)))
  return rows
    .filter((row) => Number(row.round ?? 0) === round)
    .sort((a, b) => Number(isOpen(b)) - Number(isOpen(a)) || a.id - b.id)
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

/** Whether a row starts as approved because the record's creator could approve it. */
type ByCreator = (levels: Row[], position: number, approver: number, creator: number) => boolean

/** Approves the levels up to the creator's own. There, others must still approve if all have to agree. */
const upToOwnLevel: ByCreator = (levels, position, approver, creator) => {
  const own = levels.findIndex(({ users_id }) => toIds(users_id).includes(creator))
  const alone = folded(levels[own]?.condition_apply) !== 'and'
  return position < own || (position === own && (alone || approver === creator))
}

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

/**
 * Saves the approval rows that a client has sent for a record. A row only starts as approved if its sender is
 * an approver of its level or of a later one. No level may be left out.
 */
export function storeRound(
  records: Records,
  type: string,
  record: number,
  sent: readonly Record<string, unknown>[],
  sender: number,
) {
  const levels = levelsOf(records, type)
  const placeOf = (row: Record<string, unknown>) =>
    levels.findIndex(
      ({ id, users_id }) =>
        same(id, row.approval_setting_id) && toIds(users_id).includes(Number(row.user_id)),
    )
  const places = new Set(sent.map(placeOf))
  const isWhole = levels.every(({ users_id }, place) => places.has(place) || !toIds(users_id).length)
  if (!isWhole || places.has(-1))
    throw new Refusal(422, 'These approvers do not match the approval levels of this kind of record.')
  const common = { transaction_type: type, transaction_type_id: record, ...nextRound(records, type, record) }
  for (const row of sent) {
    const isApproved =
      row.approved_status === 'Approved' &&
      same(row.approved_by, sender) &&
      levels.slice(placeOf(row)).some(({ users_id }) => toIds(users_id).includes(sender))
    records.insert('approval_process', {
      ...Object.fromEntries(SENT.map((name) => [name, row[name] ?? null])),
      approved_status: isApproved ? 'Approved' : WORDS.waiting,
      approved_on: isApproved ? row.approved_on : null,
      approved_by: isApproved ? sender : null,
      ...common,
    })
  }
}

/** Starts a new approval round, with a row for every level and approver. For items and sample records. */
export function openRound(
  records: Records,
  type: string,
  record: number,
  creator: number,
  byCreator = upToOwnLevel,
): Row[] {
  const levels = levelsOf(records, type)
  const { words: { waiting } = WORDS, strict } = kindOf(type)
  const next = nextRound(records, type, record)
  levels.forEach((level, position) => {
    for (const user_id of toIds(level.users_id)) {
      const approved = !strict && byCreator(levels, position, user_id, creator)
      records.insert('approval_process', {
        transaction_type: type,
        transaction_type_id: record,
        approval_setting_id: level.id,
        setting_type: 'NonMonetaryLevel',
        approval_condition: level.condition_apply,
        level: level.level,
        mr_transaction_type: level.mr_approval_type ?? null,
        user_id,
        approved_status: approved ? 'Approved' : waiting,
        approved_on: approved ? toMoment(records.now) : null,
        approved_by: approved ? creator : null,
        approved_seq: levels[position + 1]?.id ?? null,
        open_seq: approved,
        ...next,
      })
    }
  })
  openNext(records, type, record)
  return latestRows(records, type, record)
}

/** Opens the first level that still waits. Levels without approvers have no rows, so they are skipped. */
export function openNext(records: Records, type: unknown, record: number) {
  const waiting = latestRows(records, type, record).filter(isWaiting)
  const first = waiting.sort((a, b) => a.id - b.id)[0]
  for (const row of waiting) {
    const open_seq = row.approval_setting_id === first?.approval_setting_id
    if (row.open_seq !== open_seq) records.update('approval_process', row.id, { open_seq })
  }
}
