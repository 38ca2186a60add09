import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import type { Row } from '../../engine/table'
import { begin, purposeOf } from '../liftcare/contract-state'

/** A kind of record that needs approval, with the statuses for its outcome. */
interface Kind {
  table: string
  /** The field that holds the outcome. Default: "status". */
  field?: string
  approved: string
  rejected: string
  /** The status of a record that was sent back for changes. */
  resubmitted?: string
  /** The status after the record has been sent to its approvers again. */
  sentAgain?: string
  /** Whether the user who last changed the record may send it for approval, even after an approval. */
  isRevised?: true
  /** The status while the record waits for approval. Replaces one that the client has set too early. */
  undecided?: string
  /** Runs when the record is approved. */
  approve?: (records: Records, record: Row) => void
  /** Returns what the approvers are asked for, if that can be a change to an approved record. */
  purpose?: (record: Row) => string
  /** Whether an approved record stays as it is while approvers decide on a change, and after they reject it. */
  staysInForce?: true
  /** Statuses to use instead of "Just Created" and "Rejected". The record shows them as well. */
  words?: Words
  /** Whether the client also saves the status itself, which is then checked against the decisions. */
  plain?: true
  /** Whether the status only follows the approval rows when the client asks for that, after each decision. */
  onDemand?: true
  /** Matches the statuses that later steps give to an approved record. */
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
  },
  Contract: {
    table: 'contract_details',
    approved: 'Contract Approved',
    rejected: 'Contract Rejected',
    resubmitted: 'Contract Resubmitted',
    sentAgain: 'Contract Generated',
    isRevised: true,
    approve: begin,
    purpose: purposeOf,
    staysInForce: true,
  },
  MR: { table: 'material_request', approved: 'Approved', rejected: 'Rejected', plain: true, onDemand: true },
  // The client can mark these as approved before all approvers have decided.
  MRQuotation: {
    table: 'mr_quotation',
    approved: 'Quotation Approved',
    rejected: 'Rejected',
    undecided: 'Quotation Created',
    onDemand: true,
  },
  MRContract: {
    table: 'mr_contract',
    approved: 'Contract Approved',
    rejected: 'Rejected',
    undecided: 'Contract Created',
    onDemand: true,
  },
  Billing: { table: 'billing_details', approved: 'approved', rejected: 'rejected', onDemand: true },
  Receipt: {
    table: 'receipt',
    approved: 'Approved',
    rejected: 'Rejected',
    plain: true,
    follows: /^Realization /,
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
