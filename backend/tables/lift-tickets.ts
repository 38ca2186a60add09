import { table } from '../engine/schema'
import { decidedAs, settledBut, settledBy } from './states'

/** Service tickets, visits and material requests. */
export const liftTickets = {
  ticket_detail: table(
    `
    ticket_code ticket_date ticket_raised_time customer_id>customer_dtl lift_id>lift contact_person_name
    contact_person_number ticket_category>ticket_category_mstr checklist_id>chcklistmasters
    customer_comment_id>global_mstr status auto_assign frequency_id>schedule_visit_mstr visit_no
    assigned_by>users assigned_date user_comment rating physical_voucher_attachment
  `,
    {
      screen: 'SCN_FMS_TICKETS',
      body: 'ticket_detail_params hold_cmt close_tkt_dtl cust_close cancel_tkt_detail reassign_tkt_detail',
      names: {
        lift_code: 'lift_id',
        branch: 'lift_id.branch_id',
        route_no: 'lift_id.route_no',
        location: 'lift_id.location',
        buildingname: 'lift_id.building_id',
        latitude: 'lift_id.latitude',
        longitude: 'lift_id.longitude',
        lift_address: 'lift_id.address',
      },
    },
  ),
  fms_ticket_detail_allocation: table(
    `
    ticket_no ticket_id>ticket_detail assigned_to>users assigned_status sequence_status sequence_order
    expected_closure_date description status travel_start_date travel_start_time travel_end_date
    end_time from_date time_in location_in notmatched_location hold_reason>reason close_date
    close_description closed_by>users time_out work_to_date location_out remark
  `,
    {
      body: 'fms_ticket_detail_allocation_params close_tkt_allocate hold_tkt_allocation cancel_tkt_allocate reassign_tkt_allocate',
      owner: 'ticket_id',
      names: { assigned_names: 'assigned_to' },
    },
  ),
  fmsticket_detail_history: table('ticket_no operation done_by>users comments assigned_to[]>users', {
    body: 'fms_ticket_detail_history',
    sender: 'done_by',
    names: { done_by_name: 'done_by', assigned_user_name: 'assigned_to' },
  }),
  checkpoints: table(
    `
    checklist_id>chcklistmasters task_id>chcklist_tasks subtask_id>chcklist_subtasks
    ticket_id>ticket_detail users_id>users tkt_catg_id>ticket_category_mstr checked remark
  `,
    { names: { checklist: 'checklist_id', task: 'task_id', technician: 'users_id', subtasks: 'subtask_id' } },
  ),
  fms_attendance: table(
    `
    user_id>users visit_date in_time location latitude longitude branch_flag lift_flag others_flag
    lift_id>lift out_time location_out latitude_out longitude_out
  `,
    { body: 'update_visits_data' },
  ),
  material_request: table(
    `
    mr_type policy_type>policy_type_mstr lift_id>lift lift_code ticket_id>ticket_detail raise_flag
    status
  `,
    {
      screen: 'SCN_FMS_MR_LANDING',
      decided: decidedAs('MR'),
      settled: { when: settledBut('incomplete', 'pending') },
      title: 'id',
      names: {
        customer_name: 'lift_id.customer_id',
        branch: 'lift_id.branch_id',
        ticket_ref: 'ticket_id',
        raised_by: 'created_by',
      },
    },
  ),
  mr_items: table(
    `
    mr_id>material_request mr_no spare_group_id>spare_group_master item_type_id item_mstr_id>item
    quantity reason_for_requirement_id>reason_for_requirement scope_bill_flag technical_approval_flag
    commercial_approval_flag
  `,
    {
      owner: 'mr_id',
      names: {
        spare_group: 'spare_group_id',
        reason_for_requirement: 'reason_for_requirement_id',
        item_requested: 'item_mstr_id',
      },
    },
  ),
  mr_quotation: table('mr_id>material_request quotation_no version status total_amt', {
    screen: 'SCN_FMS_MR_QUOTATION',
    decided: decidedAs('MRQuotation', false),
    settled: { when: settledBy('MRQuotation') },
    title: 'quotation_no',
    names: {
      lift_code: 'mr_id.lift_id',
      mr_type: 'mr_id.mr_type',
      policy_type: 'mr_id.policy_type',
      ticket_ref: 'mr_id.ticket_id',
      customer_name: 'mr_id.lift_id.customer_id',
      branch: 'mr_id.lift_id.branch_id',
    },
  }),
  mr_quotation_item: table(
    `
    mr_quotation_id>mr_quotation mr_id>material_request mr_item_id>mr_items item_mstr_id>item item_type
    reason_for_requirement_id quantity selling_price discount_rate discount_per price_peritem
    total_price warranty version approval_flag
  `,
    { body: 'mrq_items mr_quot_items', owner: 'mr_quotation_id', names: { item_name: 'item_mstr_id' } },
  ),
  mr_contract: table('mrq_id>mr_quotation status total_amt', {
    screen: 'SCN_FMS_MR_CONTRACT',
    decided: decidedAs('MRContract', false),
    settled: { when: settledBy('MRContract') },
    names: {
      lift_code: 'mrq_id.mr_id.lift_id',
      mr_type: 'mrq_id.mr_id.mr_type',
      policy_type: 'mrq_id.mr_id.policy_type',
      ticket_ref: 'mrq_id.mr_id.ticket_id',
      customer_name: 'mrq_id.mr_id.lift_id.customer_id',
      branch: 'mrq_id.mr_id.lift_id.branch_id',
    },
  }),
  mr_contract_items: table(
    `
    mr_contract_id>mr_contract mrq_id>mr_quotation mrq_items_id>mr_quotation_item item_mstr_id>item
    item_type reason_for_requirement_id>reason_for_requirement quantity selling_price discount_rate
    discount_per price_peritem total_price warranty
  `,
    { owner: 'mr_contract_id' },
  ),
}
