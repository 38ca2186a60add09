import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { ownEntity, type OfEntity } from './own-entity'

/** The kinds of record that need approval. */
export type TransactionType =
  | 'Customer'
  | 'Lift'
  | 'Quotation'
  | 'Contract'
  | 'MR'
  | 'MRQuotation'
  | 'MRContract'
  | 'Billing'
  | 'Receipt'
  | 'ItemMaster'

/** The two approvals of a material request: first what is needed, then what it costs. */
export type MaterialRequestStage = 'Technical' | 'Commercial'

/** A call that loads data of one record. */
interface RecordAddress {
  address: string
  /** The parameter for the record's id. */
  parameter: string
  /** Further parameters. */
  others?: object
}

interface ApprovalKind {
  /** The call that loads the approval levels, if not the usual one. */
  levels?: string
  /** The call that loads the approval rows of a record, if not the usual one. */
  rows?: RecordAddress
  /** The call that makes the server update the record's status from its approval rows. */
  status?: string
  /** The parameter for the record's id in the `status` call, if not `id`. */
  parameter?: string
  /** Whether `status` is also called for a record without approval levels. */
  statusWithoutLevels?: true
  /** Whether an empty list of approval rows is sent for a record without levels. */
  rowsWithoutLevels?: true
  /** Whether the server rejects rows that are sent twice, if the last approver created the record. */
  refusesRepeats?: true
  /** False if creating a record never counts as approving it. */
  approvedByCreator?: false
  /**
   * The table of the record. `written` is what a rejection or resubmission changes there; it can depend on
   * the record.
   */
  table?: string
  written?: Written | ((record: DecidedRecord) => Written)
  /** The call that loads the record, if `written` depends on it. */
  decidedBy?: RecordAddress
}

/** What a rejection or resubmission changes in the record itself. */
export interface Written {
  /** The new status after a rejection. It is saved with who rejected the record, when and why. */
  reject?: string
  resubmit?: string
  /** What is saved if there is no such status. */
  fields?: object
  /** The record's own entity, if the server has sent it. */
  entity_id?: Id
  /** Whether the record is made inactive, without saving who rejected it, when and why. */
  ends?: true
  /** The status that the record's lifts get after a rejection. Left out if a contract still covers them. */
  lifts?: string
  /** The lifts that get this status, if some are in force and keep theirs. */
  onlyLifts?: Id[]
  /** Another record that a rejection makes available again, such as the quotation of a contract. */
  frees?: { table: string; id: Id; status: string }
  /** Makes available again what the record has used, such as the dates of a bill. Runs after a rejection. */
  release?(): Promise<unknown>
}

/** The fields of a record that decide what a rejection changes. */
export interface DecidedRecord extends OfEntity {
  status?: string
  /** The contracts that a quotation merges or renews. */
  merger_contract_ids?: Id[] | null
  renewal_contract_ids?: Id[] | null
  lift_ids?: Id[] | null
  /** The quotation of a contract. */
  quotation_detail_id?: Id | null
  /** The lifts that have left a contract, and those that are to leave it. */
  demerged_ids?: Id[] | null
  new_demerged_ids?: Id[] | null
  /** Whether the cancellation of a contract has been requested. It stays set after a rejection. */
  cancel_flag?: boolean | null
}

/**
 * The statuses of quotations that can no longer be changed: they were rejected or cancelled, or have a
 * contract.
 */
export const closedQuotations: ReadonlySet<string | undefined> = new Set([
  'Quotation Rejected',
  'Quotation Cancelled',
  'Contract Created',
])

/**
 * Returns what a rejection changes in a quotation. Its lifts become available again, unless the contracts it
 * was to replace still cover them. One that was closed in the meantime stays as it is, with its lifts.
 */
function refusedQuotation(quotation: DecidedRecord): Written {
  const { status, merger_contract_ids, renewal_contract_ids } = quotation
  if (closedQuotations.has(status)) return {}
  const runs = merger_contract_ids?.length || renewal_contract_ids?.length
  return {
    reject: 'Quotation Rejected',
    resubmit: 'Quotation Resubmitted',
    ...ownEntity(quotation),
    ...(!runs && { lifts: 'Approved' }),
  }
}

/** What the approvers of a contract decide on. Only one request can be pending at a time. */
export type ContractPurpose = 'contract' | 'cancellation' | 'demerge'

/** The statuses of contracts that have ended. */
export const endedContracts: ReadonlySet<string | undefined> = new Set([
  'Contract Cancelled',
  'Contract Renewed',
  'Merged with O/S',
  'Closed',
])

/** Returns what the approvers of a contract decide on. */
export function contractPurpose({ status, cancel_flag, new_demerged_ids }: DecidedRecord): ContractPurpose {
  // The server may change the status of a contract in force when its approvers are asked to cancel it.
  if (status === 'Contract Generated' && isOn(cancel_flag)) return 'cancellation'
  if (status !== 'Contract Approved') return 'contract'
  return new_demerged_ids?.length ? 'demerge' : 'cancellation'
}

/** Returns the fields of a contract after a requested demerge was withdrawn or rejected. */
export function withdrawnDemerge({ demerged_ids }: DecidedRecord) {
  const demerger_flag = Boolean(demerged_ids?.length)
  return { demerger_date: demerger_flag ? today() : null, demerger_flag, new_demerged_ids: [] }
}

/**
 * Returns what a rejection changes in a contract. An approved contract stays in force, and a requested
 * demerge is undone. One that was rejected or has ended in the meantime stays as it is, with its lifts and
 * its quotation, which may have a new contract.
 */
function refusedContract(contract: DecidedRecord): Written {
  const { status, quotation_detail_id: id } = contract
  if (endedContracts.has(status) || status === 'Contract Rejected') return {}
  return {
    contract: {
      reject: 'Contract Rejected',
      resubmit: 'Contract Resubmitted',
      ...ownEntity(contract),
      lifts: id ? 'Quotation Created' : 'Approved',
      ...(id && { frees: { table: 'quotation_details', id, status: 'Quotation Approved' } }),
    },
    cancellation: {},
    demerge: { fields: withdrawnDemerge(contract), ...ownEntity(contract) },
  }[contractPurpose(contract)]
}

export const approvalKinds: Record<TransactionType, ApprovalKind> = {
  Customer: {
    status: '/update_customer_status/',
    table: 'customer_dtl',
    written: { reject: 'Customer Rejected' },
  },
  Lift: { status: '/update_lift_status/', table: 'lift', written: { reject: 'Lift Rejected' } },
  Quotation: {
    status: '/update_quotation_status/',
    parameter: 'quotation_id',
    statusWithoutLevels: true,
    table: 'quotation_details',
    written: refusedQuotation,
    decidedBy: { address: '/quotation_details_edit', parameter: 'quotation_detail_id' },
  },
  Contract: {
    status: '/update_contract_status/',
    parameter: 'contract_id',
    statusWithoutLevels: true,
    table: 'contract_details',
    written: refusedContract,
    decidedBy: { address: '/contract_details_edit', parameter: 'contract_detail_id' },
  },
  MR: {
    levels: '/get_MR_approval_list_asclevel_all',
    rowsWithoutLevels: true,
    approvedByCreator: false,
    table: 'material_request',
    written: { fields: { status: 'Rejected' } },
  },
  MRQuotation: { status: '/update_mr_quot_status/', statusWithoutLevels: true, refusesRepeats: true },
  MRContract: { status: '/update_mr_cont_status/', statusWithoutLevels: true, refusesRepeats: true },
  Billing: {
    rows: {
      address: '/get_approval_by_quotation',
      parameter: 'quotation_detail_id',
      others: { module: 'Billing' },
    },
    status: '/update_billing_status/',
    statusWithoutLevels: true,
    rowsWithoutLevels: true,
    table: 'billing_details',
    written: { reject: 'rejected', ends: true },
  },
  Receipt: {
    status: '/update_receipt_status/',
    statusWithoutLevels: true as const,
    table: 'receipt',
    written: { reject: 'Rejected' },
  },
  ItemMaster: { levels: '/get_approval_setting_level' },
}

/** The calls for each approval of a material request. */
export const materialRequestStages: Record<
  MaterialRequestStage,
  { rows: RecordAddress; status: string; parameter?: string }
> = {
  Technical: {
    rows: { address: '/get_approval_by_MR', parameter: 'mr_id' },
    status: '/update_mr_id_status/',
  },
  Commercial: {
    rows: { address: '/get_approval_by_MR_comm', parameter: 'mr_id' },
    status: '/update_mr_id_status_comm/',
  },
}

/** Returns the call that loads the approval rows of a record. */
export const rowsAddress = (type: TransactionType, stage?: MaterialRequestStage): RecordAddress =>
  (stage ? materialRequestStages[stage] : approvalKinds[type]).rows ?? {
    address: '/approval_process',
    parameter: 'transaction_type_id',
    others: { transaction_type: type },
  }
