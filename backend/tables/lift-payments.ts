import { table } from '../engine/schema'
import { approversAs, decidedAs, settledBut } from './states'

/** Bills and receipts. */
export const liftPayments = {
  billing_details: table(
    `
    billing_no contract_id>contract_details contract_no customer_id>customer_dtl branch_id>branch
    quotation_detail_id>quotation_details payment_term_id>payment_term_mstr payment_frequency
    period_from period_to hsn>global_mstr base_value tax_value tax_flag total narration vendor_no
    bill_date contract_payment_detail_id[]>contract_payment_details
    c_pmt_dtl_id_less[]>contract_payment_details status
  `,
    { screen: 'SCN_FMS_BILLING', approvers: approversAs('Billing'), names: { customername: 'customer_id' } },
  ),
  receipt: table(
    `
    rc_no contract_id>contract_details rcptdt instdt instno amt dedamt
    receipt_narration_id>receipt_narrations mode_of_receipt_id>receipt_mode_mstr
    payment_received_id>payment_received bank_id>global_mstr deposit_flag deposit_id>deposits excess
    csr_flag previous_excess total_excess status rejected_by rejected_on reason_for_rejection realamt
    realdt real_rejected_by real_rejected_on real_reason_for_rejection
  `,
    {
      screen: 'SCN_FMS_RECEIPT',
      decided: decidedAs('Receipt'),
      // The receipt's own call decides what can still be changed. Its allocations to bills are fixed.
      settled: { when: settledBut('incomplete', 'pending'), but: '*' },
      approvers: approversAs('Receipt'),
      names: {
        contract_no: 'contract_id',
        customer_code: 'contract_id.customer_id.cust_code',
        customer_name: 'contract_id.customer_id',
        branch: 'contract_id.customer_id.branch',
      },
    },
  ),
  receipt_bill_allocation: table(
    `
    receipt_id>receipt contract_details_id>contract_details payment_date tcv total_deduction
    allocated_amount receipt_outstanding tax_id>tax_mstr tax_percentage
  `,
    { body: 'bill_allocation bill_allocation_params', owner: 'receipt_id' },
  ),
  receipt_deductions: table(
    `
    receipt_id>receipt receipt_bill_allocation_id>receipt_bill_allocation deduction_id>global_mstr
    deduction_amount
  `,
    { body: 'deduction_details', owner: 'receipt_id', names: { deduction_name: 'deduction_id' } },
  ),
  receipt_lift_allocation: table(
    `
    receipt_id>receipt receipt_bill_allocation_id>receipt_bill_allocation
    contract_detail_id>contract_details lift_id>lift payment_date basic_amount tax_amount total_amount
    receipt_basic_allocation receipt_tax_allocation receipt_allocation_amount receipt_outstanding_amount
    receipt_remaining_amount
  `,
    { owner: 'receipt_id', follows: true },
  ),
}
