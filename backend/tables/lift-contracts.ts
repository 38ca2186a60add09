/*
 * Declares two parallel families of tables, one under quotation_details and one under
 * contract_details, each with periods, visit schedules, payment schedules, single payments and
 * consolidated payments. Single payments belong to a payment schedule, while consolidated ones
 * belong directly to the quotation or contract. Contracts also have rows for visits, outstanding
 * amounts, cancellations and demergers, which are owned by contract_id and marked follows. Both
 * parents get their decision, settlement and approver rules from the helpers in states, called
 * with 'Quotation' or 'Contract'. The shared builders and field strings must stay above the
 * exported object, because it uses them while the module loads and a const cannot be read before
 * its own line has run.
 */
import { table } from '../engine/schema'
import { approversAs, decidedAs, settledBut } from './states'

// Contracts take over the terms of their quotation, so both have the same kinds of rows.

const amcPeriods = (owner: string, of: string) =>
  table(
    `
    ${owner}>${of} version lift_id>lift renewal_type_id>renewal_type_mstr no_of_years no_of_months
    no_of_days total_month amc_start_date start_date end_date basic_value per_month hike
    previous_per_month entity_id
  `,
    { body: 'amc_period_bulk', owner, names: { lift_code: 'lift_id' } },
  )

/**
 * Builds the visit schedule table for either parent. The owner column is used twice, at the head
 * of the field list and as the owner option, so the two cannot drift apart. For example,
 * visitSchedule('contract_detail_id', 'contract_details') starts the list with
 * contract_detail_id>contract_details and sets owner to contract_detail_id. Both arguments are
 * strings, so the compiler does not notice when they are swapped. The quotation and contract
 * tables share the body name visit_schedule_bulk, so that name alone does not tell which table is
 * meant. amcPeriods follows the same pattern with amc_period_bulk.
 */
const visitSchedule = (owner: string, of: string) =>
  table(
    `
    ${owner}>${of} version lift_id>lift visit_type_id>ticket_category_mstr
    frequency_id>schedule_visit_mstr start_date end_date
  `,
    {
      body: 'visit_schedule_bulk',
      owner,
      names: { visit_type_name: 'visit_type_id', frequency_name: 'frequency_id', lift_code: 'lift_id' },
    },
  )

/**
 * Fields common to payment_schedule and contract_payment_schedule. It is a string and not a
 * builder like the two above, because the contract's table puts cust_agreement_no and
 * work_order_no in front of these fields. The parent column is left out on purpose of sharing:
 * each table writes its own, so the quotation's list becomes quotation_detail_id>quotation_details
 * version credit_days and so on. A field changed here changes on both sides, which keeps the two
 * schedules alike. The payments below them refer back through different columns,
 * payment_schedule_id for quotations and contract_payment_schedule_id for contracts.
 */
const PAYMENT_SCHEDULE = `
  version credit_days basic_value total_value_with_tax payment_start_date payment_end_date
  payment_frequency payment_term_id>payment_term_mstr tax_id>tax_mstr year_type entity_id
`

/** Quotations and contracts, with their periods, visits and payments. */
export const liftContracts = {
  quotation_details: table(
    `
    quotation_no customer_id>customer_dtl lift_ids[]>lift status version terms_and_condition_ids[]
    merger_contract_ids[]>contract_details renewal_contract_ids[]>contract_details
    change_customer_contract_ids[]>contract_details lift_adjustments[] changed added_term removed_term
    rejected_by>users rejected_on reason_for_rejection resubmited_by>users resubmitted_on cancelled_by>users cancelled_on
    reason_for_cancellation created_by>users entity_id
  `,
    {
      screen: 'SCN_FMS_QUOTATION',
      decided: decidedAs('Quotation'),
      settled: {
        when: settledBut('incomplete', 'pending', 'resubmitted', /^Quotation Approved$/),
        but: 'status',
      },
      approvers: approversAs('Quotation'),
      names: {
        customer_name: 'customer_id',
        customer_code: 'customer_id.cust_code',
        customer_type: 'customer_id.clienttype',
        branch: 'customer_id.branch',
        city: 'customer_id.city_name',
        rejected_name: 'rejected_by',
        resubmitted_name: 'resubmited_by',
        cancelled_name: 'cancelled_by',
      },
    },
  ),
  amc_period: amcPeriods('quotation_detail_id', 'quotation_details'),
  quotation_visit_schedule: visitSchedule('quotation_detail_id', 'quotation_details'),
  payment_schedule: table(`quotation_detail_id>quotation_details ${PAYMENT_SCHEDULE}`, {
    owner: 'quotation_detail_id',
  }),
  payment_details: table(
    `
    payment_schedule_id>payment_schedule lift_id>lift payment_date basic_value tax_amount
    total_value entity_id
  `,
    { body: 'payment_detail_bulk', owner: 'payment_schedule_id', names: { lift_code: 'lift_id' } },
  ),
  consolidate_payment: table(
    `
    quotation_detail_id>quotation_details version payment_date basic_value tax_amount total_amount
  `,
    { body: 'consolidate_payment_bulk', owner: 'quotation_detail_id' },
  ),
  quotation_terms: table('qid>quotation_details term_id term', { body: 'terms', owner: 'qid' }),
  creation_log: table('transaction_type transaction_type_id version'),
  // Terms and payments of earlier versions, kept when a later version changes them.
  former_terms: table('transaction_type transaction_type_id version terms[]'),
  former_payments: table('contract_id>contract_details version sets'),
  contract_details: table(
    `
    contract_no customer_id>customer_dtl quotation_detail_id>quotation_details lift_ids[]>lift status
    version terms_and_condition_ids[] changed added_term removed_term new_contract_id>contract_details
    merged_date cancel_flag reason_for_cancel>reason cancellation_date demerger_flag demerger_date
    demerged_ids[]>lift new_demerged_ids[]>lift rejected_by>users rejected_on reason_for_rejection
    resubmited_by>users resubmitted_on entity_id
  `,
    {
      screen: 'SCN_FMS_CONTRACT',
      body: 'contract_params',
      decided: decidedAs('Contract'),
      settled: {
        when: settledBut('incomplete', 'pending', 'resubmitted'),
        but: `status new_contract_id merged_date cancel_flag reason_for_cancel cancellation_date demerger_flag
          demerger_date new_demerged_ids`,
      },
      approvers: approversAs('Contract'),
      names: {
        customer_name: 'customer_id',
        customer_code: 'customer_id.cust_code',
        customer_type: 'customer_id.clienttype',
        branch: 'customer_id.branch',
        city: 'customer_id.city_name',
        rejected_name: 'rejected_by',
        resubmitted_name: 'resubmited_by',
        new_contract_no: 'new_contract_id',
      },
    },
  ),
  contract_amc_period: amcPeriods('contract_detail_id', 'contract_details'),
  contract_visit_schedule: visitSchedule('contract_detail_id', 'contract_details'),
  contract_payment_schedule: table(
    `contract_detail_id>contract_details cust_agreement_no work_order_no ${PAYMENT_SCHEDULE}`,
    { owner: 'contract_detail_id' },
  ),
  contract_payment_details: table(
    `
    contract_payment_schedule_id>contract_payment_schedule lift_id>lift payment_date basic_value
    tax_amount total_value per_month total_month bill_id>billing_details entity_id
  `,
    { body: 'payment_detail_bulk', owner: 'contract_payment_schedule_id', names: { lift_code: 'lift_id' } },
  ),
  contract_consolidate_payment: table(
    `
    contract_detail_id>contract_details version payment_date basic_value tax_amount total_amount bill_flag
  `,
    { body: 'consolidate_payment_bulk con_consolidate_pmt', owner: 'contract_detail_id' },
  ),
  amc_date_split: table(
    `
    contract_id>contract_details lift_id>lift policy_type_id drive_type_id tkt_catg_id visit_no date
  `,
    { owner: 'contract_id', follows: true },
  ),
  visit_frequency: table(
    `
    contract_id>contract_details lift_id>lift lift_no policy_id>policy_type_mstr
    visit_type_id>ticket_category_mstr frequency>schedule_visit_mstr highway_landing_type_id start_date
    visit_no ticket_id>ticket_detail
  `,
    { body: 'visit_frequency_bulk', owner: 'contract_id', follows: true, names: { lift_code: 'lift_id' } },
  ),
  lift_outstanding: table(
    `
    lift_id>lift contract_id>contract_details payment_date old_outstanding scheduled received inadvance
    accured new_outstanding
  `,
    { body: 'lift_outstanding_bulk', owner: 'contract_id', follows: true },
  ),
  deposits: table(
    `
    contract_id>contract_details deposit_type_flag status tender_fee tender_processing_fee
    emd_instrument_type_id>instrument_type_mstr emd_instrument_date emd_instrument_no emd_due_date
    emd_bank_name_id>global_mstr emd_bank_acc_no emd_amount sd_extention_date pending_amount
    reference_no receipt_id>receipt sd_instrument_type_id>instrument_type_mstr sd_instrument_date
    sd_instrument_no sd_due_date sd_bank_name_id>global_mstr sd_bank_acc_no sd_amount
  `,
    { screen: 'SCN_FMS_CONTRACT', title: 'reference_no' },
  ),
  cancellation_details: table(
    'contract_id>contract_details lift_id>lift cancellation_date accured inadvance outstanding',
    {
      body: 'cancellation_details_bulk',
      owner: 'contract_id',
      follows: true,
      names: { lift_code: 'lift_id' },
    },
  ),
  demerger_details: table(
    `
    contract_id>contract_details lift_id>lift demerged_date accured inadvance outstanding adjustment
    reason_for_demerge>reason version
  `,
    {
      body: 'demerger_details_bulk',
      owner: 'contract_id',
      follows: true,
      names: { lift_code: 'lift_id', reason: 'reason_for_demerge' },
    },
  ),
}
