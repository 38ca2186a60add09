import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import type { Row } from '../../engine/table'
import { freePayments } from '../liftcare/bills'
import { giveBackDeposit } from '../liftcare/deposits'
import { begin, drop, purposeOf, setFreeLifts, withdraw } from '../liftcare/contract-state'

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
  /** Whoever changes it asks its approvers as well, also once they have approved it. */
  isRevised?: true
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
  /** Whether it counts as approved only once its page asks for that, after what goes with the last approval. */
  onDemand?: true
  /** Words for what becomes of it once it is approved, which are no decisions. */
  follows?: RegExp
}

interface Words {
  waiting: string
  reopened: string
  rejected: string
}
export const WORDS: Words = { waiting: 'Just Created', reopened: 'Just Created', rejected: 'Rejected' }

export const KINDS: Record<string, Kind> = {
  Customer: {
    table: 'customer_dtl',
    approved: 'Approved',
    rejected: 'Customer Rejected',
    sentAgain: 'Just Created',
    plain: true,
  },
  Lift: { table: 'lift', approved: 'Approved', rejected: 'Lift Rejected', plain: true },
  Quotation: {
    table: 'quotation_details',
    approved: 'Quotation Approved',
    rejected: 'Quotation Rejected',
    resubmitted: 'Quotation Resubmitted',
    sentAgain: 'Quotation Generated',
    isRevised: true,
    reject: (records, quotation) => setFreeLifts(records, quotation, 'Approved'),
  },
  Contract: {
    table: 'contract_details',
    approved: 'Contract Approved',
    rejected: 'Contract Rejected',
    resubmitted: 'Contract Resubmitted',
    sentAgain: 'Contract Generated',
    isRevised: true,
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
    reject: giveBackDeposit,
    onDemand: true,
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
  if (!kind) throw new Refusal(422, 'This kind of record does not need approval.')
  return kind
}

export const typeOf = (table: string) => Object.keys(KINDS).find((kind) => KINDS[kind]!.table === table)
