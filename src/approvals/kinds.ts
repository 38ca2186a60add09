import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** What differs between the kinds of record that need approval. */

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

/** A material request is approved twice: what is needed, then what it costs. */
export type MaterialRequestStage = 'Technical' | 'Commercial'

/** Where something of a record is read. */
interface RecordAddress {
  address: string
  /** The name under which the request takes the record's id. */
  parameter: string
  /** What it takes besides. */
  others?: object
}

interface ApprovalKind {
  /** Where the levels of approval are read. */
  levels?: string
  /** Where the approval rows of one record are read, if not where most kinds have them. */
  rows?: RecordAddress
  /** The request on which the back end brings the record's status in line with its rows. */
  status?: string
  /** The name under which that request takes the record's id. */
  parameter?: string
  /** Asked for by a record without levels too, once it is saved. */
  statusWithoutLevels?: true
  /** The back end waits for the rows of a record, even when there are none. */
  rowsWithoutLevels?: true
  /** Once its last approver has made it, the back end refuses to be told so again. */
  refusesRepeats?: true
  /** Nothing counts as approved because its creator could approve it. */
  approvedByCreator?: false
  /** The table of the record, and what a refusal writes there; what follows from the record is found out before it. */
  table?: string
  written?: Written | ((record: DecidedRecord) => Written)
  /** Where the record is read for that. */
  decidedBy?: RecordAddress
}

/** What a refusal writes into the record itself. */
export interface Written {
  /** The words for its status. Without one it stays as it is, but for what is taken back. */
  reject?: string
  resubmit?: string
  takenBack?: object
  withEntity?: true
  /** The record is switched off, and does not say who has rejected it, when and why. */
  ends?: true
  /** The status in which a rejection leaves its lifts for others; without one they still run under a contract. */
  lifts?: string
  /** Another record that a rejection makes free for a new try. */
  frees?: { table: string; id: Id; status: string }
}

/** What of a record decides on that. */
export interface DecidedRecord {
  status?: string
  /** The contracts that a quotation merges or renews. */
  merger_contract_ids?: Id[] | null
  renewal_contract_ids?: Id[] | null
  /** The quotation of a contract. */
  quotation_detail_id?: Id | null
  /** The lifts that have left a contract, and those that want to. */
  demerged_ids?: Id[] | null
  new_demerged_ids?: Id[] | null
}

/** The lifts of a quotation are free again, unless they run on under the contracts that it was to replace. */
function refusedQuotation({ merger_contract_ids, renewal_contract_ids }: DecidedRecord): Written {
  const runs = merger_contract_ids?.length || renewal_contract_ids?.length
  return {
    reject: 'Quotation Rejected',
    resubmit: 'Quotation Resubmitted',
    withEntity: true,
    ...(!runs && { lifts: 'Approved' }),
  }
}

/** What approvers of a contract are asked for; only one of these waits at a time. */
export type ContractPurpose = 'contract' | 'cancellation' | 'demerge'

/** A request that was refused leaves its flag in the contract, so that says nothing. */
export function contractPurpose({ status, new_demerged_ids }: DecidedRecord): ContractPurpose {
  if (status !== 'Contract Approved') return 'contract'
  return new_demerged_ids?.length ? 'demerge' : 'cancellation'
}

/** A running contract goes on as before, whatever was wanted of it. */
function refusedContract(contract: DecidedRecord): Written {
  const { quotation_detail_id: id, demerged_ids } = contract
  const demerger_flag = Boolean(demerged_ids?.length)
  const demerger_date = demerger_flag ? today() : null
  return {
    contract: {
      reject: 'Contract Rejected',
      resubmit: 'Contract Resubmitted',
      withEntity: true as const,
      lifts: id ? 'Quotation Created' : 'Approved',
      ...(id && { frees: { table: 'quotation_details', id, status: 'Quotation Approved' } }),
    },
    cancellation: {},
    demerge: { takenBack: { demerger_date, demerger_flag, new_demerged_ids: [] }, withEntity: true as const },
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
  MR: { levels: '/get_MR_approval_list_asclevel_all', rowsWithoutLevels: true, approvedByCreator: false },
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
    written: { reject: 'rejected', withEntity: true, ends: true },
  },
  Receipt: {
    status: '/update_receipt_status/',
    statusWithoutLevels: true as const,
    table: 'receipt',
    written: { reject: 'Rejected' },
  },
  ItemMaster: { levels: '/get_approval_setting_level' },
}

/** Each stage of a material request has rows and a status of its own; only technical decisions have an address too. */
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

/** Where the approval rows of a record are read. */
export const rowsAddress = (type: TransactionType, stage?: MaterialRequestStage): RecordAddress =>
  (stage ? materialRequestStages[stage] : approvalKinds[type]).rows ?? {
    address: '/approval_process',
    parameter: 'transaction_type_id',
    others: { transaction_type: type },
  }
