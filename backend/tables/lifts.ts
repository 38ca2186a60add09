import { table } from '../engine/schema'

/** Customers, their buildings and the lifts in them. */
export const lifts = {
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
      body: 'lifts lift_params',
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
        attribute_lookup_group_id: 'attribute_lookup_type_id.lookup_group_id.id',
      },
    },
  ),
  tpn_number: table('number'),
}
