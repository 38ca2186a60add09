/*
 * Builds one object of table declarations for a lift maintenance business, running from lookup
 * lists through customers, lifts, quotations and contracts to tickets, billing and receipts. Each
 * entry passes `table` a space-separated field list and, for nearly all of them, options such as
 * the screen code, title field or owning field. Inside a field list, `field>table` points a field
 * at another entry's key, and `[]` after the field name marks it as holding several values. Those
 * links tie the records into chains: a quotation lists lifts, a contract refers back to its
 * quotation, and bills and receipts refer to the contract.
 */
import { table } from '../engine/schema'

/**
 * Links are plain strings, not object references, so declaration order is free: `lift` points
 * forward to `contract_details`, which points back through `lift_ids`, and `route_mstr` points to
 * itself. The cost is that renaming a key or field means changing every string that mentions it,
 * including `owner`, `title`, `same` and `names`. A dotted path in `names` follows links one field
 * at a time. In `mr_contract`, `mrq_id.mr_id.lift_id.customer_id` goes from `mr_quotation` to
 * `material_request`, then `lift`, then `customer_dtl`, so renaming `lift_id` in
 * `material_request` would break that path too.
 */
export const liftcare = {
  lift_type_mstr: table('lifttype', { screen: 'SCN_FMS_LIFT_TYPE' }),
  lift_make_mstr: table('liftmake', { screen: 'SCN_FMS_LIFT_MAKE' }),
  lift_category_mstr: table('liftcatg', { screen: 'SCN_FMS_LIFT_CATEGORY' }),
  drive_type_mstr: table('dtype', { screen: 'SCN_FMS_DRIVE_TYPE' }),
  controller_mstr: table('controller', { screen: 'SCN_FMS_CONTROLLER' }),
  call_function_type: table('name', { screen: 'SCN_FMS_CALL_FUNCTION_TYPE' }),
  operation_type: table('name', { screen: 'SCN_FMS_LIFT' }),
  machine_room_position: table('name', { screen: 'SCN_FMS_MACHINE_ROOM' }),
  maindrive_make_mstr: table('make', { screen: 'SCN_FMS_MAINDRIVE_MAKE' }),
  motor_make_mstr: table('make', { screen: 'SCN_FMS_MOTOR_MAKE' }),
  doordrive_make_mstr: table('make', { screen: 'SCN_FMS_DOORDRIVE_TYPE' }),
  encoder_make_mstr: table('make', { screen: 'SCN_FMS_ENCODER_MAKE' }),
  encoder_model_mstr: table('model', { screen: 'SCN_FMS_ENCODER_MODEL' }),
  machgear_make_mstr: table('make', { screen: 'SCN_FMS_MACHGEAR_MAKE' }),
  inverter_make_mstr: table('make', { screen: 'SCN_FMS_INVERTER_MAKE' }),
  caroprtr_make_mstr: table('make', { screen: 'SCN_FMS_CAR_OPERATOR_MAKE' }),
  landing_display_mstr: table('make', { screen: 'SCN_FMS_LANDING_DISPLAY' }),
  client_type_mstr: table('clitype', { screen: 'SCN_FMS_CLIENT_TYPE' }),
  client_subtype_mstr: table('clistype', { screen: 'SCN_FMS_CLIENT_SUBTYPE' }),
  customer_group_mstr: table('custgrp', { screen: 'SCN_FMS_CUSTOMER_GROUP' }),
  customer_grade: table('name', { screen: 'SCN_FMS_CUSTOMER_GRADE' }),
  customer_designation: table('name', { screen: 'SCN_FMS_CUSTOMER_DESIGNATION' }),
  building_type_mstr: table('btype', { screen: 'SCN_FMS_BUILDING_TYPE' }),
  payment_term_mstr: table('term', { screen: 'SCN_FMS_PAYMENT_TERM' }),
  payment_type_mstr: table('paytype', { screen: 'SCN_FMS_PAYMENT_TYPE' }),
  receipt_mode_mstr: table('rmode', { screen: 'SCN_FMS_RECEIPT_MODE' }),
  receipt_narrations: table('narrations', { screen: 'SCN_FMS_RECEIPT_NARRATIONS' }),
  renewal_type_mstr: table('renewaltype', { screen: 'SCN_FMS_RENEWAL_TYPE' }),
  amc_type_mstr: table('amc', { screen: 'SCN_FMS_AMC_TYPE' }),
  amc_cancel_category_mstr: table('cancatg', { screen: 'SCN_FMS_AMC_CANCEL_CAT' }),
  payment_received: table('payment_received', { screen: 'SCN_FMS_PAYMENT_RECEIVED' }),
  instrument_type_mstr: table('insttype', {
    screen: 'SCN_FMS_INSTRUMENT_TYPE',
    also: 'get_instrument_type_data',
  }),
  refno_type_mstr: table('refno_type', { screen: 'SCN_FMS_REFNO_TYPE' }),
  ticket_category_mstr: table('tcatg', { screen: 'SCN_FMS_TKT_CAT' }),
  pause_category: table('name', { screen: 'SCN_FMS_PAUSE_CAT' }),
  schedule_visit_mstr: table('visit', { screen: 'SCN_FMS_SCH_VISIT' }),
  visit_schedule_mstr: table('visitschedule', { screen: 'SCN_FMS_VISTI_SCHEDULE' }),
  city_mstr: table('cityname', { screen: 'SCN_FMS_CITY' }),
  description_mstr: table('description', { screen: 'SCN_FMS_SERVICE' }),
  // The lists that share the table, and the screens that add codes, salutations and comments to it.
  global_mstr: table('transaction_type name', {
    screen:
      'SCN_FMS_BANK SCN_FMS_DEDUCTION SCN_FMS_HIGHWAY_LANDING_TYPE ' +
      'SCN_FMS_BILLING SCN_FMS_QUOTATION SCN_FMS_TICKETS',
    title: 'name',
  }),
  tax_mstr: table('name taxper', { screen: 'SCN_FMS_TAX' }),
  tax_category_mstr: table('taxcat taxper>tax_mstr', {
    screen: 'SCN_FMS_TAX_CAT',
    names: { taxper_name: 'taxper.taxper' },
  }),
  ticket_subcategory_mstr: table('tsubcatg ticket_category_id>ticket_category_mstr', {
    screen: 'SCN_FMS_TKT_SUBCAT',
    names: { tcat_name: 'ticket_category_id' },
  }),
  policy_type_mstr: table('ptype alias', { screen: 'SCN_FMS_POLICY_TYPE', also: 'get_defined_policies' }),
  policy_spare: table(
    `
    policy_id>policy_type_mstr drive_type_id>drive_type_mstr lift_category_id>lift_category_mstr
    spare_group_id>spare_group_master spare_id>spare_parts_master spare_flag
  `,
    { names: { spare_name: 'spare_id', policy_name: 'policy_id' } },
  ),
  ticket_definition: table(
    `
    policy_id>policy_type_mstr visit_type_id>ticket_category_mstr frequency_ids[]>schedule_visit_mstr
    mandatory_flag amc_date_add
  `,
    {
      screen: 'SCN_FMS_TICKET_DEFINITION',
      body: 'ticket_definition_bulk',
      names: { policy_name: 'policy_id' },
    },
  ),
  reason: table('reason reason_type', { screen: 'SCN_FMS_CANCELLATION_REASON', names: { reason_id: 'id' } }),
  reason_for_requirement: table('reason scope_bill', { screen: 'SCN_FMS_REASON_FOR_REQUIREMENT' }),
  terms_and_conditions: table('term module', { screen: 'SCN_FMS_TERMS' }),
  terms_group: table('fms_module_list_id name terms_and_conditions[]', {
    screen: 'SCN_FMS_TERMS',
    title: 'name',
  }),
  esclation_time_mstr: table(
    'ticket_category_id>ticket_category_mstr designation_id>designation accept sitevisit close',
    {
      screen: 'SCN_FMS_ESCLATION_TIME',
      names: { designation_name: 'designation_id', tcatg: 'ticket_category_id' },
    },
  ),
  esclation_per: table('branch_id>branch designation_id>designation frpercent topercent', {
    screen: 'SCN_FMS_ESCLATION_PER',
    names: { branch_name: 'branch_id', designation_name: 'designation_id' },
  }),
  service_mstr: table('service service_code description_id>description_mstr average_time fkcategory_id', {
    screen: 'SCN_FMS_SERVICE',
    body: 'service',
    names: { description: 'description_id' },
  }),
  price_mstr: table(
    `
    item_mstr_id>item branch_id>branch purchase_price selling_price discount_rate discount_per
    effective_from effective_to
  `,
    {
      screen: 'SCN_FMS_PRICE_MASTER',
      also: 'price_mstr_data',
      names: { item_mstr_name: 'item_mstr_id', branch_name: 'branch_id' },
    },
  ),
  area_mstr: table('name branch_id[]>branch effective_from effective_to', { screen: 'SCN_FMS_AREA' }),
  location_mstr: table('location loccode area_id>area_mstr branch_id>branch', { screen: 'SCN_FMS_LOCATION' }),
  route_mstr: table(
    `
    routeno location_id[]>location_mstr location_name effective_from effective_to
    grp_routeid[]>route_mstr branch_id>branch official_mobile[]
  `,
    { screen: 'SCN_FMS_ROUTE' },
  ),
  team: table('team_name department_id>department', {
    screen: 'SCN_FMS_TEAM',
    names: { department_name: 'department_id' },
  }),
  material_mstr: table(
    `
    matcode policy drive category description matcatg items_not_covered sparetype uom price ids
  `,
    { screen: 'SCN_FMS_MATERIAL' },
  ),
  menu_access_mstr: table('menuname menutype', { screen: 'SCN_FMS_MENU_ACCESS' }),
  spare_group_master: table('group_name code description', {
    screen: 'SCN_FMS_SPARE_GROUP',
    also: 'division_item',
    same: { name: 'group_name' },
  }),
  spare_parts_master: table('spare_parts_name spare_group_name>spare_group_master code description', {
    screen: 'SCN_FMS_SPARE_PARTS',
    also: 'selection',
    same: { name: 'spare_parts_name', division_item_id: 'spare_group_name' },
    names: { spare_group: 'spare_group_name' },
  }),
  attribute_lookup_group: table('name description drive_type[]>drive_type_mstr', {
    screen: 'SCRN_ATTRIBUTE_LOOKUP_GROUP',
  }),
  attribute_lookup_type: table(
    `
    name description field_type mandatory_flag is_display lookup_group_id>attribute_lookup_group version
  `,
    { owner: 'lookup_group_id' },
  ),
  attribute_lookup: table('attribute_lookup_type_id>attribute_lookup_type lookup_name', {
    title: 'lookup_name',
    owner: 'attribute_lookup_type_id',
    same: { name: 'lookup_name' },
  }),
  customer_dtl: table(
    `
    cust_code customername customergroup>customer_group_mstr clienttype>client_type_mstr
    clientsubtype>client_subtype_mstr grade>customer_grade branch>branch billingname addressto
    addressline1 addressline2 plotno streetsector landmark area>area_mstr country country_name state
    state_name city city_name pincode aadhaarno panno gstno tanno urdno pan_card aadhar_card gst_card
    tan_card urd_details urd_flag status approved_by approved_on rejected_by rejected_on
    reason_for_rejection
  `,
    { screen: 'SCN_FMS_CUSTOMER', title: 'customername' },
  ),
  building: table(
    `
    customer_id>customer_dtl building_code buildingname ownedby type_of_building>building_type_mstr
    no_of_building plotno streetsector landmark area_id>area_mstr country country_name state state_name
    city city_name pincode nearest_building liftcode distance
  `,
    {
      screen: 'SCN_FMS_BUILDING',
      also: 'building_with_blocks',
      title: 'buildingname',
      owner: 'customer_id',
      names: { area_name: 'area_id', customername: 'customer_id' },
    },
  ),
  building_blocks: table('building_id>building block_wing no_of_floors no_of_lifts', {
    screen: 'SCN_FMS_BUILDING',
    title: 'block_wing',
    owner: 'building_id',
  }),
  customercontact: table(
    `
    building_id>building name designation>customer_designation contact email periodfrom periodto
    primary_contact billing_contact
  `,
    {
      screen: 'SCN_FMS_CUSTOMER',
      title: 'name',
      owner: 'building_id',
      names: { designation_name: 'designation' },
    },
  ),
  lift: table(
    `
    lift_code customer_id>customer_dtl branch_id>branch area_id>area_mstr route_no>route_mstr
    cus_lift_type>client_type_mstr building_id>building block_id>building_blocks
    lift_make_id>lift_make_mstr lift_type_id>lift_type_mstr sub_type>client_subtype_mstr
    location>location_mstr distance mod_no tpn_no license_no no_of_stops floor_designation no_of_opening
    capacity speed no_of_passengers operation_type_id>operation_type
    machine_room_position_id>machine_room_position call_function_type_id>call_function_type
    controller_mstr_id>controller_mstr mother_board_serial_no drive_type_id>drive_type_mstr
    highway_landing_type_id>global_mstr lift_category_id>lift_category_mstr license_date
    material_delivery_date cust_handover_date maintenance_takeover_date
    install_maintenance_dept_handover_date file_upload cust_handover_certificate
    maintenance_hand_certificate tcv_certificate no_of_lift year_of_installation sales_tcv
    os_amount_against_install installation_handover_from maintenance_from address auto_position latitude
    longitude reference_type reference_type_value status contract_id>contract_details amc_start_date
    amc_end_date approved_by approved_on rejected_by rejected_on reason_for_rejection
  `,
    {
      screen: 'SCN_FMS_LIFT',
      names: {
        customer_name: 'customer_id',
        building_name: 'building_id',
        block_name: 'block_id',
        branch_name: 'branch_id',
        lift_make_name: 'lift_make_id',
        contract_no: 'contract_id',
      },
    },
  ),
  scope_of_work: table('lift_id>lift customer_grade_id>customer_grade policy_id>policy_type_mstr ref_no', {
    screen: 'SCN_FMS_LIFT',
    owner: 'lift_id',
    names: { policy_name: 'policy_id' },
  }),
  lift_spare_parts: table(
    `
    lift_id>lift customer_no policy_id>policy_type_mstr spare_flag spare_group_id>spare_group_master
    spare_parts_id>spare_parts_master
  `,
    {
      screen: 'SCN_FMS_LIFT',
      owner: 'lift_id',
      names: { spare_group_name: 'spare_group_id', policy_name: 'policy_id', spare_name: 'spare_parts_id' },
    },
  ),
  lift_job_history: table(
    `
    lift_id>lift attribute_lookup_type_id>attribute_lookup_type field_type value_text
    value_des>attribute_lookup
  `,
    {
      screen: 'SCN_FMS_LIFT',
      owner: 'lift_id',
      names: {
        name: 'attribute_lookup_type_id',
        attribute_lookup_group_id: 'attribute_lookup_type_id.lookup_group_id',
      },
    },
  ),
  tpn_number: table('number'),
  approval_list: table(
    `
    setting_type transaction_type level users_id[]>users condition_apply effective_from effective_to
    mr_approval_type mr_flag
  `,
    { screen: 'SCN_APPROVAL_LIST', title: 'level', same: { user_ids: 'users_id' } },
  ),
  // Only decisions change these rows.
  approval_process: table(
    `
    transaction_type transaction_type_id approval_setting_id>approval_list setting_type
    approval_condition level mr_transaction_type user_id>users approved_status approved_on approved_by
    approved_seq>approval_list open_seq round
  `,
    { closed: true },
  ),
  delegation: table(
    `
    department>department transaction delegation_type prepared_by[]>employee verifier[] approver[]
  `,
    { screen: 'SCN_FMS_DELEGATION' },
  ),
  quotation_details: table(
    `
    quotation_no customer_id>customer_dtl lift_ids[]>lift status version terms_and_condition_ids[]
    merger_contract_ids[]>contract_details renewal_contract_ids[]>contract_details
    change_customer_contract_ids[]>contract_details lift_adjustments[] changed added_term removed_term
    rejected_by rejected_on reason_for_rejection resubmited_by resubmitted_on cancelled_by cancelled_on
    reason_for_cancellation
  `,
    {
      screen: 'SCN_FMS_QUOTATION',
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
  amc_period: table(
    `
    quotation_detail_id>quotation_details version lift_id>lift renewal_type_id>renewal_type_mstr
    no_of_years no_of_months no_of_days total_month amc_start_date start_date end_date basic_value
    per_month hike previous_per_month
  `,
    { body: 'amc_period_bulk', owner: 'quotation_detail_id', names: { lift_code: 'lift_id' } },
  ),
  quotation_visit_schedule: table(
    `
    quotation_detail_id>quotation_details version lift_id>lift visit_type_id>ticket_category_mstr
    frequency_id>schedule_visit_mstr start_date end_date
  `,
    {
      body: 'visit_schedule_bulk',
      owner: 'quotation_detail_id',
      names: { visit_type_name: 'visit_type_id', frequency_name: 'frequency_id', lift_code: 'lift_id' },
    },
  ),
  payment_schedule: table(
    `
    quotation_detail_id>quotation_details version credit_days basic_value total_value_with_tax
    payment_start_date payment_end_date payment_frequency payment_term_id>payment_term_mstr
    tax_id>tax_mstr year_type
  `,
    { owner: 'quotation_detail_id' },
  ),
  payment_details: table(
    `
    payment_schedule_id>payment_schedule version lift_id>lift payment_date basic_value tax_amount
    total_value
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
  contract_details: table(
    `
    contract_no customer_id>customer_dtl quotation_detail_id>quotation_details lift_ids[]>lift status
    version terms_and_condition_ids[] changed added_term removed_term new_contract_id>contract_details
    merged_date cancel_flag reason_for_cancel>reason cancellation_date demerger_flag demerger_date
    demerged_ids[]>lift new_demerged_ids[]>lift rejected_by rejected_on reason_for_rejection
    resubmited_by resubmitted_on
  `,
    {
      screen: 'SCN_FMS_CONTRACT',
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
  contract_amc_period: table(
    `
    contract_detail_id>contract_details version lift_id>lift renewal_type_id>renewal_type_mstr
    no_of_years no_of_months no_of_days total_month amc_start_date start_date end_date basic_value
    per_month hike previous_per_month
  `,
    { body: 'amc_period_bulk', owner: 'contract_detail_id', names: { lift_code: 'lift_id' } },
  ),
  contract_visit_schedule: table(
    `
    contract_detail_id>contract_details version lift_id>lift visit_type_id>ticket_category_mstr
    frequency_id>schedule_visit_mstr start_date end_date
  `,
    {
      body: 'visit_schedule_bulk',
      owner: 'contract_detail_id',
      names: { lift_code: 'lift_id', visit_type_name: 'visit_type_id', frequency_name: 'frequency_id' },
    },
  ),
  contract_payment_schedule: table(
    `
    contract_detail_id>contract_details cust_agreement_no work_order_no version credit_days basic_value
    total_value_with_tax payment_start_date payment_end_date payment_frequency
    payment_term_id>payment_term_mstr tax_id>tax_mstr year_type
  `,
    { owner: 'contract_detail_id' },
  ),
  contract_payment_details: table(
    `
    contract_payment_schedule_id>contract_payment_schedule lift_id>lift payment_date basic_value
    tax_amount total_value per_month total_month bill_id>billing_details
  `,
    { body: 'payment_detail_bulk', owner: 'contract_payment_schedule_id', names: { lift_code: 'lift_id' } },
  ),
  contract_consolidate_payment: table(
    `
    contract_detail_id>contract_details payment_date basic_value tax_amount total_amount bill_flag
  `,
    { body: 'consolidate_payment_bulk con_consolidate_pmt', owner: 'contract_detail_id' },
  ),
  amc_date_split: table(
    `
    contract_id>contract_details lift_id>lift policy_type_id drive_type_id tkt_catg_id visit_no date
  `,
    { owner: 'contract_id' },
  ),
  visit_frequency: table(
    `
    contract_id>contract_details lift_id>lift lift_no policy_id>policy_type_mstr
    visit_type_id>ticket_category_mstr frequency>schedule_visit_mstr highway_landing_type_id start_date
    visit_no ticket_id>ticket_detail
  `,
    { body: 'visit_frequency_bulk', owner: 'contract_id', names: { lift_code: 'lift_id' } },
  ),
  lift_outstanding: table(
    `
    lift_id>lift contract_id>contract_details payment_date old_outstanding scheduled received inadvance
    accured new_outstanding
  `,
    { body: 'lift_outstanding_bulk', owner: 'contract_id' },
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
    { body: 'cancellation_details_bulk', owner: 'contract_id', names: { lift_code: 'lift_id' } },
  ),
  demerger_details: table(
    `
    contract_id>contract_details lift_id>lift demerged_date accured inadvance outstanding adjustment
    reason_for_demerge>reason version
  `,
    {
      body: 'demerger_details_bulk',
      owner: 'contract_id',
      names: { lift_code: 'lift_id', reason: 'reason_for_demerge' },
    },
  ),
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
  billing_details: table(
    `
    billing_no contract_id>contract_details contract_no customer_id>customer_dtl branch_id>branch
    quotation_detail_id>quotation_details payment_term_id>payment_term_mstr payment_frequency
    period_from period_to hsn>global_mstr base_value tax_value tax_flag total narration vendor_no
    bill_date contract_payment_detail_id[]>contract_payment_details
    c_pmt_dtl_id_less[]>contract_payment_details status
  `,
    { screen: 'SCN_FMS_BILLING', names: { customername: 'customer_id' } },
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
    { body: 'bill_details bill_allocation_params', owner: 'receipt_id' },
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
    { owner: 'receipt_id' },
  ),
}
