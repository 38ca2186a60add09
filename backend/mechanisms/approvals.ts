import { toDay, toMoment } from '../engine/dates'
import type { Records } from '../engine/records'
import { Refusal } from '../engine/refusal'
import type { Row, Rows } from '../engine/table'
import { folded, same, toIds, words } from '../engine/values'
import { stateOf } from '../tables/states'
import { freePayments } from './bills'
import { begin, drop, purposeOf, setFreeLifts, withdraw } from './contract-state'

/** A kind of record that is approved, with the words for its outcome. */
interface Kind {
  table: string
  /** The field that holds the outcome; "status" when not given. */
  field?: string
  approved: string
  rejected: string
  /** Sent back for a change. */
  resubmitted?: string
  /** Its word once it has been sent to its approvers again. */
  sentAgain?: string
  /** The word for a record that still waits, where another one may have been written meanwhile. */
  undecided?: string
  /** What else its approval and its rejection bring about. */
  approve?: (records: Records, record: Row) => void
  reject?: (records: Records, record: Row) => void
  /** What its approvers are asked for, where that can be a change of a record that they have approved before. */
  purpose?: (record: Row) => string
  /** Takes such a request back when it is refused. */
  withdraw?: (records: Records, record: Row, purpose: unknown) => Row
  /** Its words for what others call "Just Created" and "Rejected"; the record itself says too for what it waits. */
  words?: Words
  /** Whether nothing counts as approved because its creator could approve it. */
  strict?: true
  /** Whether its plain page writes its status as well: then what that says is held against the decisions. */
  plain?: true
  /** Words for what becomes of it once it is approved, which are no decisions. */
  follows?: RegExp
}

type Fields = Record<string, unknown>

interface Words {
  waiting: string
  reopened: string
  rejected: string
}
const WORDS: Words = { waiting: 'Just Created', reopened: 'Just Created', rejected: 'Rejected' }

const KINDS: Record<string, Kind> = {
  Customer: { table: 'customer_dtl', approved: 'Approved', rejected: 'Customer Rejected', plain: true },
  Lift: { table: 'lift', approved: 'Approved', rejected: 'Lift Rejected', plain: true },
  Quotation: {
    table: 'quotation_details',
    approved: 'Quotation Approved',
    rejected: 'Quotation Rejected',
    resubmitted: 'Quotation Resubmitted',
    sentAgain: 'Quotation Generated',
    reject: (records, quotation) => setFreeLifts(records, quotation, 'Approved'),
  },
  Contract: {
    table: 'contract_details',
    approved: 'Contract Approved',
    rejected: 'Contract Rejected',
    resubmitted: 'Contract Resubmitted',
    sentAgain: 'Contract Generated',
    approve: begin,
    reject: drop,
    purpose: purposeOf,
    withdraw,
  },
  MR: { table: 'material_request', approved: 'Approved', rejected: 'Rejected', strict: true, plain: true },
  // The page of a decision says too early that all is approved.
  MRQuotation: {
    table: 'mr_quotation',
    approved: 'Quotation Approved',
    rejected: 'Rejected',
    undecided: 'Quotation Created',
  },
  MRContract: {
    table: 'mr_contract',
    approved: 'Contract Approved',
    rejected: 'Rejected',
    undecided: 'Contract Created',
  },
  Billing: { table: 'billing_details', approved: 'approved', rejected: 'rejected', reject: freePayments },
  Receipt: {
    table: 'receipt',
    approved: 'Approved',
    rejected: 'Rejected',
    plain: true,
    follows: /^Realization /,
  },
  ItemMaster: {
    table: 'item',
    field: 'approved_status',
    approved: 'Approved',
    rejected: 'Reject',
    words: { waiting: 'Open', reopened: 'Reopen', rejected: 'Reject' },
  },
}

export function kindOf(type: unknown): Kind {
  const kind = Object.hasOwn(KINDS, String(type)) ? KINDS[String(type)] : undefined
  if (!kind) throw new Refusal(422, 'This kind of record is not approved')
  return kind
}

/** What the page of a decision writes into the record itself. */
const DECISION = new Set(
  words(`
    status active approved_by approved_on rejected_by rejected_on reason_for_rejection resubmited_by resubmitted_on
    updated_by terms_and_condition_ids changed added_term removed_term demerger_date demerger_flag new_demerged_ids
  `),
)

/** Whether a decision on a record is up to the user, or has just been taken by the same. */
export const decidesOn = (records: Records, type: string, record: unknown, user: number) =>
  latestRows(records, type, record).some(
    (row) => same(row.user_id, user) && (isOpen(row) || same(row.approved_by, user)),
  )

const typeOf = (table: string) => Object.keys(KINDS).find((kind) => KINDS[kind]!.table === table)

/** Nobody writes into a record that it is approved or rejected but those who have decided so. */
export function checkOutcome(records: Records, name: string, row: Row, user: number, { status }: Fields) {
  const type = typeOf(name)
  const [before, after] = [stateOf(row.status), stateOf(status)]
  if (!type || !KINDS[type]!.plain || status === undefined || before === after) return
  if (before === 'approved' && KINDS[type]!.follows?.test(String(status))) return
  const isDecided =
    after === 'approved'
      ? before === 'cancelled' || outcomeOf(records, type, row.id) === 'approved'
      : after !== 'rejected' || decidesOn(records, type, row.id, user)
  if (!isDecided) throw new Refusal(422, 'Its approvers decide on this record')
}

/** Whether these fields go with such a decision. */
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
    decidesOn(records, type, record, user)
  )
}

const SENT_BACK = 'resubmitted'
const WAITING = new Set(['Just Created', 'Open', 'Reopen', 'Hold'])
const isWaiting = ({ approved_status }: Row) => WAITING.has(String(approved_status))

/** Whether an approver can decide on a row now; who has put the record on hold still can. */
export const isOpen = (row: Row) => row.open_seq === true && isWaiting(row)

/** A material request first passes its technical levels, then the commercial ones. */
const STAGES = ['Technical', 'Commercial']

/** The levels of a kind that hold today, in their order. */
export function levelsOf(records: Records, type: unknown, stage?: string): Row[] {
  const today = toDay(records.now)
  const rank = ({ mr_approval_type, level }: Row) =>
    Math.max(STAGES.indexOf(String(mr_approval_type)), 0) * 1000 + Number(String(level).replace(/\D/g, ''))
  return records
    .where('approval_list', { transaction_type: type, active: true })
    .filter(
      ({ effective_from, effective_to, mr_approval_type }) =>
        (!effective_from || String(effective_from).slice(0, 10) <= today) &&
        (!effective_to || String(effective_to).slice(0, 10) >= today) &&
        (!stage || mr_approval_type === stage),
    )
    .sort((a, b) => rank(a) - rank(b) || a.id - b.id)
}

/** The rows of the latest round of a record, open ones first. */
export function latestRows(records: Rows, type: unknown, record: unknown): Row[] {
  const rows = records
    .holding('approval_process', 'transaction_type_id', record)
    .filter(({ transaction_type }) => same(transaction_type, type))
  const round = Math.max(0, ...rows.map((row) => Number(row.round ?? 0)))
  return rows
    .filter((row) => Number(row.round ?? 0) === round)
    .sort((a, b) => Number(isOpen(b)) - Number(isOpen(a)) || a.id - b.id)
}

/** Who can decide on a record now. */
export const openApprovers =
  (type: string) =>
  ({ id }: Row, records: Rows) =>
    latestRows(records, type, id)
      .filter(({ open_seq, approved_status }) => open_seq && approved_status === 'Just Created')
      .map(({ user_id }) => user_id)

/** Whether anybody has to approve such records. */
export const needsApproval = (records: Records, type: string) =>
  levelsOf(records, type).some(({ users_id }) => toIds(users_id).length > 0)

/** Whether a row is approved from the beginning, because the creator of the record could approve it. */
type ByCreator = (levels: Row[], position: number, approver: number, creator: number) => boolean

/** The own level, and those before it. */
const upToOwnLevel: ByCreator = (levels, position, approver, creator) => {
  const own = levels.findIndex(({ users_id }) => toIds(users_id).includes(creator))
  const alone = folded(levels[own]?.condition_apply) !== 'and'
  return position < own || (position === own && (alone || approver === creator))
}

/** Opens a new round: a row for every level and approver. */
export function openRound(
  records: Records,
  type: string,
  record: number,
  creator: number,
  byCreator = upToOwnLevel,
): Row[] {
  const levels = levelsOf(records, type)
  const { table, purpose: wanted, words: { waiting } = WORDS, strict } = kindOf(type)
  const purpose = wanted?.(records.need(table, record)) ?? null
  const earlier = latestRows(records, type, record)
  if (earlier.some((row) => isWaiting(row) && (row.purpose ?? null) !== purpose))
    throw new Refusal(422, 'Something else about this record waits for its approval')
  for (const row of earlier.filter(isWaiting)) {
    records.update('approval_process', row.id, { active: false, open_seq: false })
  }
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
        round: Number(earlier[0]?.round ?? 0) + 1,
        purpose,
      })
    }
  })
  openNext(records, type, record)
  return latestRows(records, type, record)
}

/** Opens the first level that still waits; levels without approvers have no rows and so are passed over. */
function openNext(records: Records, type: unknown, record: number) {
  const waiting = latestRows(records, type, record).filter(isWaiting)
  const first = waiting.sort((a, b) => a.id - b.id)[0]
  for (const row of waiting) {
    const open_seq = row.approval_setting_id === first?.approval_setting_id
    if (row.open_seq !== open_seq) records.update('approval_process', row.id, { open_seq })
  }
}

/** The decision of one approver, who needs an undecided row on the open level. */
export function decide(records: Records, type: unknown, record: number, user: number, decision: unknown) {
  const rows = latestRows(records, type, record)
  const { reopened, rejected } = kindOf(type).words ?? WORDS
  const change = (row: Row, fields: Record<string, unknown>) =>
    records.update('approval_process', row.id, fields)
  const signed = { approved_by: user, approved_on: toMoment(records.now) }

  if (decision === 'Reopen') {
    if (!rows.some(({ user_id }) => same(user_id, user)) && !bringsUpAgain(records, type, record, user))
      throw new Refusal(403, 'You do not approve this record')
    const unsigned = { approved_by: null, approved_on: null, active: true, open_seq: false }
    for (const row of rows) change(row, { approved_status: reopened, ...unsigned })
    return openNext(records, type, record)
  }
  const mine = rows.find((row) => isOpen(row) && same(row.user_id, user))
  if (!mine) throw new Refusal(403, 'There is nothing for you to decide on this record')
  if (decision === 'Hold') return change(mine, { approved_status: 'Hold', ...signed })
  if (decision === 'Reject' || decision === 'Rejected' || decision === SENT_BACK) {
    const approved_status = decision === SENT_BACK ? SENT_BACK : rejected
    for (const row of rows.filter(isWaiting)) {
      change(row, { approved_status, open_seq: true, active: false, ...signed })
    }
    return
  }
  if (decision !== 'Approved') throw new Refusal(422, 'This is no decision')
  const together = folded(mine.approval_condition) !== 'and'
  for (const row of rows.filter(isWaiting)) {
    const passed = together && row.approval_setting_id === mine.approval_setting_id
    if (passed || row.id === mine.id) change(row, { approved_status: 'Approved', ...signed })
  }
  openNext(records, type, record)
}

/** Whether a record was put on hold, and the user is its creator: then it is up to the user to bring it up again. */
export function bringsUpAgain(records: Records, type: unknown, record: unknown, user: number): boolean {
  const { table, field = 'status', words } = kindOf(type)
  const row = records.get(table, record)
  // The answer to a first try can have been lost.
  return Boolean(
    words && same(row?.created_by, user) && ['Hold', words.reopened].includes(String(row?.[field])),
  )
}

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
  const outcome = outcomeOf(records, type, record.id)
  const words: Record<string, string | undefined> = {
    approved: kind.approved,
    rejected: kind.rejected,
    resubmitted: kind.resubmitted,
  }
  const word = outcome ? (words[outcome] ?? outcome) : waitsFor(records, type, record)
  if (!word || record[field] === word) return record
  const state = stateOf(record[field])
  const last = latestRows(records, type, record.id).findLast((row) => row.approved_by)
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
