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

interface RowsAddress {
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
  rows?: RowsAddress
  /** The request on which the back end brings the record's status in line with its rows. */
  status?: string
  /** The name under which that request takes the record's id. */
  parameter?: string
  /** Asked for by a record without levels too, once it is saved. */
  statusWithoutLevels?: true
  /** Nothing counts as approved because its creator could approve it. */
  approvedByCreator?: false
  /** What a decision writes into the record itself: its table, and the words for its status. */
  written?: { table: string; reject: string; resubmit?: string; withEntity?: true }
  /**
   * A rejection frees the lifts of the record for others. Under the contracts in one of these fields they still run, and
   * then nothing is freed.
   */
  freesLiftsWithout?: readonly string[]
}

export const approvalKinds: Record<TransactionType, ApprovalKind> = {
  Customer: {
    status: '/update_customer_status/',
    written: { table: 'customer_dtl', reject: 'Customer Rejected' },
  },
  Lift: { status: '/update_lift_status/', written: { table: 'lift', reject: 'Lift Rejected' } },
  Quotation: {
    status: '/update_quotation_status/',
    parameter: 'quotation_id',
    statusWithoutLevels: true,
    written: {
      table: 'quotation_details',
      reject: 'Quotation Rejected',
      resubmit: 'Quotation Resubmitted',
      withEntity: true,
    },
    freesLiftsWithout: ['merger_contract_ids', 'renewal_contract_ids'],
  },
  Contract: { status: '/update_contract_status/', parameter: 'contract_id', statusWithoutLevels: true },
  MR: { levels: '/get_MR_approval_list_asclevel_all', approvedByCreator: false },
  MRQuotation: { status: '/update_mr_quot_status/', statusWithoutLevels: true },
  MRContract: { status: '/update_mr_cont_status/', statusWithoutLevels: true },
  Billing: {
    rows: {
      address: '/get_approval_by_quotation',
      parameter: 'quotation_detail_id',
      others: { module: 'Billing' },
    },
    status: '/update_billing_status/',
    statusWithoutLevels: true,
  },
  Receipt: { status: '/update_receipt_status/', statusWithoutLevels: true },
  ItemMaster: { levels: '/get_approval_setting_level' },
}

/** Each stage of a material request has rows and a status of its own; only technical decisions have an address too. */
export const materialRequestStages: Record<
  MaterialRequestStage,
  { rows: RowsAddress; status: string; parameter?: string }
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
export const rowsAddress = (type: TransactionType, stage?: MaterialRequestStage): RowsAddress =>
  (stage ? materialRequestStages[stage] : approvalKinds[type]).rows ?? {
    address: '/approval_process',
    parameter: 'transaction_type_id',
    others: { transaction_type: type },
  }
