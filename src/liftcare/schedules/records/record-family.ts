/** The server's names for a quotation or contract and its sets of rows. */
export interface RecordFamily {
  /** The field in which the rows refer to the record. */
  link: string
  /** The addresses to which the sets of rows are sent. */
  periods: string
  visits: string
  instalments: string
  together: string
  /** The address of the payment schedule, which is also its key in the request. */
  payment: string
  /** The field in which instalments refer to the payment schedule. */
  paymentLink: string
}

export const contractFamily: RecordFamily = {
  link: 'contract_detail_id',
  periods: 'multipleInsert/ContractAmcPeriod',
  visits: 'multipleInsert/ContractVisitSchedule',
  instalments: 'multipleInsert/ContractPaymentDetails',
  together: 'bulkInsertContractConsolidate',
  payment: 'contract_payment_schedule',
  paymentLink: 'contract_payment_schedule_id',
}

export const quotationFamily: RecordFamily = {
  link: 'quotation_detail_id',
  periods: 'multipleInsert/AmcPeriod',
  visits: 'multipleInsert/VisitSchedule',
  instalments: 'multipleInsert/PaymentDetails',
  together: 'multipleInsertConsolidate',
  payment: 'payment_schedule',
  paymentLink: 'payment_schedule_id',
}
