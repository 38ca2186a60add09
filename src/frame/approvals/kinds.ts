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

interface ApprovalKind {
  /** Where the levels of approval are read. */
  levels?: string
  /** The request on which the back end brings the record's status in line with its rows. */
  status?: string
  /** The name under which that request takes the record's id. */
  parameter?: string
  /** Asked for by a record without levels too, once it is saved. */
  statusWithoutLevels?: true
  /** Nothing counts as approved because its creator could approve it. */
  approvedByCreator?: false
}

export const approvalKinds: Record<TransactionType, ApprovalKind> = {
  Customer: { status: '/update_customer_status/' },
  Lift: { status: '/update_lift_status/' },
  Quotation: {
    status: '/update_quotation_status/',
    parameter: 'quotation_id',
    statusWithoutLevels: true,
  },
  Contract: { status: '/update_contract_status/', parameter: 'contract_id', statusWithoutLevels: true },
  MR: { levels: '/get_MR_approval_list_asclevel_all', approvedByCreator: false },
  MRQuotation: { status: '/update_mr_quot_status/', statusWithoutLevels: true },
  MRContract: { status: '/update_mr_cont_status/', statusWithoutLevels: true },
  Billing: { status: '/update_billing_status/', statusWithoutLevels: true },
  Receipt: { status: '/update_receipt_status/', statusWithoutLevels: true },
  ItemMaster: { levels: '/get_approval_setting_level' },
}

/** Material requests record decisions at addresses of their own, one a stage. */
export const materialRequestStages: Record<
  MaterialRequestStage,
  { decide: string; status: string; parameter?: string }
> = {
  Technical: { decide: '/approval_process_multiple_update_mr', status: '/update_mr_id_status/' },
  Commercial: { decide: '/approval_process_multiple_update_mr_comm', status: '/update_mr_id_status_comm/' },
}
