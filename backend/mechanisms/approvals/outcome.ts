import { toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { stateOf } from '../../tables/states'
import { kindOf, WORDS } from './kinds'
import { isWaiting, latestRows, needsApproval } from './rounds'

export const SENT_BACK = 'resubmitted'

/** Makes a new record wait if this kind has approvers, whatever status the client sent. */
export function admit(records: Records, type: string, row: Row): Row {
  if (!needsApproval(records, type)) return row
  const waiting = { status: WORDS.waiting, approved_by: null, approved_on: null }
  return records.update(kindOf(type).table, row.id, waiting)
}

/** Updates the status of a record to match its approval rows. */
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
    .sort((a, b) => String(a.updated_at).localeCompare(String(b.updated_at)))
    .at(-1)
  if (kind.staysInForce && state === 'approved' && outcome !== 'approved') return record
  // Keeps what has become of the record since its approval, such as a cancellation.
  if (outcome === 'approved' && !undecided && (state === 'approved' || state === 'cancelled')) return record
  const signature = outcome === 'approved' && {
    approved_by: last?.approved_by ?? null,
    approved_on: last?.approved_on ?? toMoment(records.now),
  }
  const updated = records.update(table, record.id, { [field]: word, ...signature })
  if (outcome === 'approved') kind.approve?.(records, updated)
  return updated
}

const isDecided = (status: unknown) => ['approved', 'rejected'].includes(stateOf(status))

/** Whether this purpose has been approved for the record, or needs no approval. */
export function isGranted(records: Records, type: string, record: number, purpose: string): boolean {
  const rows = latestRows(records, type, record)
  if (rows[0]?.purpose !== purpose) return !needsApproval(records, type)
  return outcomeOf(records, type, record) === 'approved'
}

/** Returns the status of a record that waits for approval, or undefined if its status stays as it is. */
function waitsFor(records: Records, type: string, record: Row): string | undefined {
  const { words, undecided, sentAgain, isRevised, approved, field = 'status' } = kindOf(type)
  const rows = latestRows(records, type, record.id)
  const isOver =
    ['rejected', 'resubmitted'].includes(stateOf(record[field])) || (isRevised && record[field] === approved)
  if (sentAgain && isOver) return rows.length > 0 ? sentAgain : undefined
  if (!words) return undecided
  return ['Hold', words.reopened, words.waiting].find((word) =>
    rows.some((row) => row.approved_status === word),
  )
}

/**
 * Returns the outcome, or undefined while approvers still have to decide.
 * A material request that has passed its technical stage is "Technical Approved".
 */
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
