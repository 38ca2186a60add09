import { table } from '../engine/schema'

/** Master data for lift maintenance. */
export const liftMasters = {
  lift_type_mstr: table('lifttype', { screen: 'SCN_FMS_LIFT_TYPE' }),
  lift_make_mstr: table('liftmake', { screen: 'SCN_FMS_LIFT_MAKE' }),
  lift_category_mstr: table('liftcatg', { screen: 'SCN_FMS_LIFT_CATEGORY' }),
  drive_type_mstr: table('dtype entity_id', { screen: 'SCN_FMS_DRIVE_TYPE' }),
  controller_mstr: table('controller', { screen: 'SCN_FMS_CONTROLLER' }),
  call_function_type: table('name', { screen: 'SCN_FMS_CALL_FUNCTION_TYPE' }),
  operation_type: table('name', { screen: 'SCN_FMS_LIFT' }),
  machine_room_position: table('name', { screen: 'SCN_FMS_MACHINE_ROOM', record: 'name entity active' }),
  maindrive_make_mstr: table('make', { screen: 'SCN_FMS_MAINDRIVE_MAKE', by: 'active' }),
  motor_make_mstr: table('make', { screen: 'SCN_FMS_MOTOR_MAKE', by: 'active' }),
  doordrive_make_mstr: table('make mid createddt deletedt editdt isdel entity_id', {
    screen: 'SCN_FMS_DOORDRIVE_TYPE',
    by: 'active',
    lists: 'make',
  }),
  encoder_make_mstr: table('make', { screen: 'SCN_FMS_ENCODER_MAKE', by: 'active' }),
  encoder_model_mstr: table('model', { screen: 'SCN_FMS_ENCODER_MODEL', by: 'active' }),
  machgear_make_mstr: table('make', { screen: 'SCN_FMS_MACHGEAR_MAKE', by: 'active' }),
  inverter_make_mstr: table('make', { screen: 'SCN_FMS_INVERTER_MAKE', by: 'active' }),
  caroprtr_make_mstr: table('make', { screen: 'SCN_FMS_CAR_OPERATOR_MAKE', by: 'active' }),
  landing_display_mstr: table('make', { screen: 'SCN_FMS_LANDING_DISPLAY', by: 'active' }),
  client_type_mstr: table('clitype', { screen: 'SCN_FMS_CLIENT_TYPE' }),
  client_subtype_mstr: table('clistype', { screen: 'SCN_FMS_CLIENT_SUBTYPE' }),
  customer_group_mstr: table('custgrp entity_id', { screen: 'SCN_FMS_CUSTOMER_GROUP' }),
  customer_grade: table('name entity_id', { screen: 'SCN_FMS_CUSTOMER_GRADE' }),
  customer_designation: table('name', { screen: 'SCN_FMS_CUSTOMER_DESIGNATION', lists: 'name entity' }),
  building_type_mstr: table('btype ids entity_id', { screen: 'SCN_FMS_BUILDING_TYPE', lists: 'btype' }),
  payment_term_mstr: table('term', { screen: 'SCN_FMS_PAYMENT_TERM', by: 'active' }),
  payment_type_mstr: table('paytype', { screen: 'SCN_FMS_PAYMENT_TYPE', by: 'active' }),
  receipt_mode_mstr: table('rmode', { screen: 'SCN_FMS_RECEIPT_MODE', by: 'active' }),
  receipt_narrations: table('narrations entity_id', { screen: 'SCN_FMS_RECEIPT_NARRATIONS', by: 'active' }),
  renewal_type_mstr: table('renewaltype', { screen: 'SCN_FMS_RENEWAL_TYPE', by: 'active' }),
  amc_type_mstr: table('amc ids entity_id', { screen: 'SCN_FMS_AMC_TYPE', by: 'active', lists: 'amc' }),
  amc_cancel_category_mstr: table('cancatg entity_id', { screen: 'SCN_FMS_AMC_CANCEL_CAT' }),
  payment_received: table('payment_received entity_id', { screen: 'SCN_FMS_PAYMENT_RECEIVED', by: 'active' }),
  instrument_type_mstr: table('insttype', {
    screen: 'SCN_FMS_INSTRUMENT_TYPE',
    also: 'get_instrument_type_data',
    by: 'active',
  }),
  refno_type_mstr: table('refno_type', { screen: 'SCN_FMS_REFNO_TYPE' }),
  ticket_category_mstr: table('tcatg entity_id', { screen: 'SCN_FMS_TKT_CAT', by: 'active' }),
  pause_category: table('name entity_id', { screen: 'SCN_FMS_PAUSE_CAT', by: 'active' }),
  schedule_visit_mstr: table('visit', { screen: 'SCN_FMS_SCH_VISIT', by: 'active' }),
  visit_schedule_mstr: table('visitschedule', { screen: 'SCN_FMS_VISTI_SCHEDULE', by: 'active' }),
  city_mstr: table('cityname', { screen: 'SCN_FMS_CITY', by: 'active' }),
  description_mstr: table('description', { screen: 'SCN_FMS_SERVICE', by: 'active' }),
  // The first three screens maintain lists in this table. The others add codes, salutations and comments.
  global_mstr: table('transaction_type name entity_id', {
    screen:
      'SCN_FMS_BANK SCN_FMS_DEDUCTION SCN_FMS_HIGHWAY_LANDING_TYPE ' +
      'SCN_FMS_BILLING SCN_FMS_QUOTATION SCN_FMS_TICKETS',
    title: 'name',
    record: 'name',
  }),
  tax_mstr: table('name taxper', { screen: 'SCN_FMS_TAX', by: 'active' }),
  tax_category_mstr: table('taxcat taxper>tax_mstr', {
    screen: 'SCN_FMS_TAX_CAT',
    names: { taxper_name: 'taxper.taxper' },
    lists: 'taxcat taxper_name',
    by: 'active',
  }),
  ticket_subcategory_mstr: table('tsubcatg ticket_category_id>ticket_category_mstr', {
    screen: 'SCN_FMS_TKT_SUBCAT',
    names: { tcat_name: 'ticket_category_id' },
    lists: 'tcat_name tsubcatg',
    by: 'active',
  }),
  policy_type_mstr: table('ptype alias', {
    screen: 'SCN_FMS_POLICY_TYPE',
    also: 'get_defined_policies',
    by: 'active',
  }),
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
  reason: table('reason reason_type entity_id', {
    screen: 'SCN_FMS_CANCELLATION_REASON',
    names: { reason_id: 'id' },
  }),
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
      lists: 'ticket_category_id tcatg designation_id designation_name accept sitevisit close',
    },
  ),
  esclation_per: table('branch_id>branch designation_id>designation frpercent topercent', {
    screen: 'SCN_FMS_ESCLATION_PER',
    names: { branch_name: 'branch_id', designation_name: 'designation_id' },
    lists: 'branch_id branch_name designation_id designation_name frpercent topercent',
  }),
  service_mstr: table(
    'service service_code description_id>description_mstr average_time fkcategory_id entity_id',
    {
      screen: 'SCN_FMS_SERVICE',
      body: 'service',
      names: { description: 'description_id' },
      lists: 'service service_code description_id description average_time fkcategory_id',
    },
  ),
  price_mstr: table(
    `
    item_mstr_id>item branch_id>branch purchase_price selling_price discount_rate discount_per
    effective_from effective_to
  `,
    {
      screen: 'SCN_FMS_PRICE_MASTER',
      also: 'price_mstr_data',
      by: 'active entity_id item_mstr_id',
      names: { item_mstr_name: 'item_mstr_id', branch_name: 'branch_id' },
    },
  ),
  area_mstr: table('name branch_id[]>branch effective_from effective_to entity_id', {
    screen: 'SCN_FMS_AREA',
    lists: 'name effective_from effective_to',
  }),
  location_mstr: table('location loccode area_id>area_mstr branch_id>branch entity_id', {
    screen: 'SCN_FMS_LOCATION',
    lists: 'location loccode',
    by: 'active',
  }),
  route_mstr: table(
    `
    routeno location_id[]>location_mstr location_name effective_from effective_to
    grp_routeid[]>route_mstr branch_id>branch official_mobile[]
  `,
    { screen: 'SCN_FMS_ROUTE' },
  ),
  team: table('team_name department_id>department entity_id', {
    screen: 'SCN_FMS_TEAM',
    names: { department_name: 'department_id' },
    lists: 'team_name department_name',
    by: 'active',
  }),
  material_mstr: table(
    `
    matcode policy drive category description matcatg items_not_covered sparetype uom price ids
    entity_id
  `,
    {
      screen: 'SCN_FMS_MATERIAL',
      lists: 'matcode policy drive category description matcatg items_not_covered sparetype uom price',
      by: 'active',
    },
  ),
  menu_access_mstr: table('menuname menutype', { screen: 'SCN_FMS_MENU_ACCESS', by: 'active' }),
  spare_group_master: table('group_name code description entity_id', {
    screen: 'SCN_FMS_SPARE_GROUP SCRN_DIVISION_ITEM',
    also: 'division_item',
    same: { name: 'group_name' },
    lists: 'group_name name code description',
    record: 'group_name name code description entity_id active',
    by: 'active',
    shared: true,
  }),
  spare_parts_master: table('spare_parts_name spare_group_name>spare_group_master code description', {
    screen: 'SCN_FMS_SPARE_PARTS SCRN_SECTION',
    also: 'selection',
    same: { name: 'spare_parts_name', division_item_id: 'spare_group_name' },
    names: { spare_group: 'spare_group_name' },
    lists: 'spare_parts_name name spare_group_name spare_group code description',
    record: 'spare_parts_name name spare_group_name division_item_id code description active',
    by: 'active',
    shared: true,
  }),
  attribute_lookup_group: table('name description drive_type[]>drive_type_mstr', {
    screen: 'SCRN_ATTRIBUTE_LOOKUP_GROUP',
    shared: true,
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
}
