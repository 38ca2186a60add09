import { toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { stateOf } from '../../tables/states'
import { kindOf, WORDS } from './kinds'
import { isWaiting, latestRows, needsApproval, openRound } from './rounds'

export const SENT_BACK = 'resubmitted'

/**
 * Gives a new record its first status: it waits while anybody has to approve it, whatever its page says. A page that knew of
 * no level opens no rows, so they are opened here.
 */
export function admit(records: Records, type: string, row: Row, creator: number): Row {
  const { table, field = 'status', words = WORDS } = kindOf(type)
  const { id } = row
  if (!needsApproval(records, type)) return records.update(table, id, { [field]: 'Approved' })
  const fields = { [field]: words.waiting, approved_by: null, approved_on: null }
  const waiting = records.update(table, id, fields)
  if (stateOf(row[field]) !== 'approved') return waiting
  openRound(records, type, id, creator)
  return updateStatus(records, type, id)
}

/** Brings the record's own status in line with its rows. */
export function updateStatus(records: Records, type: string, id: unknown): Row {
  const { table, field = 'status', undecided, ...kind } = kindOf(type)
  const record = records.need(table, id)
  const isOnce = !undecided && !kind.words && !kind.isRevised
  if (isOnce && isDecided(record[field]) && !latestRows(records, type, record.id).some(isWaiting))
    return record
  const outcome = outcomeOf(records, type, record.id)
  const words: Record<string, string | undefined> = {
    approved: kind.approved,
    rejected: kind.rejected,
    resubmitted: kind.resubmitted,
  }
  const word = outcome ? (words[outcome] ?? outcome) : waitsFor(records, type, record)
  if (!word || record[field] === word) return record
  const state = stateOf(record[field])
  const last = latestRows(records, type, record.id)
    .filter((row) => row.approved_by)
    .sort((a, b) => String(a.approved_on).localeCompare(String(b.approved_on)))
    .at(-1)
  // A contract whose cancellation was refused runs on as before.
  if (kind.withdraw && state === 'approved' && outcome !== 'approved')
    return outcome ? kind.withdraw(records, record, last?.purpose) : record
  // What became of a record after its approval is not undone by it.
  if (outcome === 'approved' && !undecided && (state === 'approved' || state === 'cancelled')) return record
  const signed = { by: last?.approved_by ?? null, on: last?.approved_on ?? toMoment(records.now) }
  const updated = records.update(table, record.id, { [field]: word, ...signature(outcome, signed) })
  if (outcome === 'approved') kind.approve?.(records, updated)
  if (outcome === 'rejected') kind.reject?.(records, updated)
  return updated
}

const isDecided = (status: unknown) => ['approved', 'rejected'].includes(stateOf(status))

/** Who has brought a record to its outcome, in the fields that tell of it. */
function signature(outcome: string | undefined, { by, on }: { by: unknown; on: unknown }) {
  if (outcome === 'approved') return { approved_by: by, approved_on: on }
  if (outcome === 'rejected') return { rejected_by: by, rejected_on: on }
  return outcome === 'resubmitted' ? { resubmited_by: by, resubmitted_on: on } : {}
}

/** Whether the latest request about a record was for this, and nobody has to decide on it any more. */
export function isGranted(records: Records, type: string, record: number, purpose: string): boolean {
  const rows = latestRows(records, type, record)
  if (rows[0]?.purpose !== purpose) return !needsApproval(records, type)
  return outcomeOf(records, type, record) === 'approved'
}

/** What a record that somebody still has to approve says of itself; most leave their status as it was. */
function waitsFor(records: Records, type: string, record: Row): string | undefined {
  const { words, undecided, sentAgain, field = 'status' } = kindOf(type)
  const rows = latestRows(records, type, record.id)
  if (sentAgain && ['rejected', 'resubmitted'].includes(stateOf(record[field])))
    return rows.length > 0 ? sentAgain : undefined
  if (!words) return undecided
  return ['Hold', words.reopened, words.waiting].find((word) =>
    rows.some((row) => row.approved_status === word),
  )
}

/** Nothing while somebody still has to decide; a material request has a word of its own between its stages. */
export function outcomeOf(records: Records, type: string, record: number): string | undefined {
  const rows = latestRows(records, type, record)
  if (rows.length === 0) return needsApproval(records, type) ? undefined : 'approved'
  if (rows.some(({ approved_status }) => approved_status === SENT_BACK)) return 'resubmitted'
  if (rows.some(({ approved_status }) => stateOf(approved_status) === 'rejected')) return 'rejected'
  const waiting = rows.filter(isWaiting)
  if (waiting.length === 0) return 'approved'
  const isCommercial = waiting.every(({ mr_transaction_type }) => mr_transaction_type === 'Commercial')
  return isCommercial ? 'Technical Approved' : undefined
}
