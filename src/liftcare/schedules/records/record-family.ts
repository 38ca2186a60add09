/** Under which names the back end keeps a quotation or a contract with its sets of rows. */
export interface RecordFamily {
  /** The record itself. */
  head: string
  /** The field by which its rows name it. */
  link: string
  /** Where each set is sent. */
  periods: string
  visits: string
  instalments: string
  together: string
  /** How it is paid: where that is sent, which also wraps it, and the field by which the instalments name it. */
  payment: string
  paymentLink: string
}

export const contractFamily: RecordFamily = {
  head: 'contract_details',
  link: 'contract_detail_id',
  periods: 'multipleInsert/ContractAmcPeriod',
  visits: 'multipleInsert/ContractVisitSchedule',
  instalments: 'multipleInsert/ContractPaymentDetails',
  together: 'bulkInsertContractConsolidate',
  payment: 'contract_payment_schedule',
  paymentLink: 'contract_payment_schedule_id',
}

export const quotationFamily: RecordFamily = {
  head: 'quotation_details',
  link: 'quotation_detail_id',
  periods: 'multipleInsert/AmcPeriod',
  visits: 'multipleInsert/VisitSchedule',
  instalments: 'multipleInsert/PaymentDetails',
  together: 'multipleInsertConsolidate',
  payment: 'payment_schedule',
  paymentLink: 'payment_schedule_id',
}
